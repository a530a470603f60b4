using System.Numerics;

namespace Fablet.Engine;

/// <summary>
/// Something that plays over time: a value on its way, a wait, or a <see cref="Sequence"/> of others. It plays by itself from the frame
/// after the one that made it, unless it was placed into a sequence by then, and calls nobody back before that.
/// It reads its start value when it first runs and ends exactly on its end value.
/// The options in <see cref="TweenOptions"/> are set right after making it.
/// </summary>
public abstract class Tween
{
    /// <summary>Sums of frame times miss a moment by a hair; that must not cost a frame.</summary>
    protected const double Tolerance = 1e-4;

    internal readonly int MadeInFrame = Time.FrameCount;
    internal EngineObject? Target, Owner;
    internal Action? Started, Updated, Completed, Killed;
    internal Ease? EaseKind;
    internal Curve? EaseCurve;
    internal double StartDelay;
    internal int Loops = 1;
    internal bool UsesRealTime;
    private double position;
    private bool isDone, isOver;

    protected Tween() => Tweens.Add(this);

    /// <summary>Still waiting, playing or paused. False from its completion callback on.</summary>
    public bool IsActive => !isDone && !isOver;

    public bool IsPaused { get; private set; }

    internal Sequence? Parent { get; private set; }

    /// <summary>In this pass of the sequence around it.</summary>
    internal bool HasBegun { get; private set; }

    /// <summary>From the start of the delay to the end of the last pass.</summary>
    internal double Length => StartDelay + PassLength * Passes;

    /// <summary>When the next callback may be due, from the start of the delay.</summary>
    internal double NextMoment => HasBegun ? StartDelay + NextPlayMoment : StartDelay;

    internal abstract double PassLength { get; }

    protected virtual double NextPlayMoment => PassLength * Passes;

    protected double Passes => PassLength <= Tolerance ? 1
        : !IsEndless ? Math.Max(Loops, 1)
        // What follows in a sequence would never come.
        : Parent is null ? double.PositiveInfinity : 1;

    private bool IsEndless => Loops is < 0 or int.MaxValue;

    private bool IsLost => (Target is not null && !Target.Alive()) || (Owner is not null && !Owner.Alive());

    public static Tween Float(Func<float> get, Action<float> set, float to, float seconds) =>
        new ValueTween<float>(get, set, to, seconds, float.Lerp);

    public static Tween Vector(Func<Vector2> get, Action<Vector2> set, Vector2 to, float seconds) =>
        new ValueTween<Vector2>(get, set, to, seconds, Vector2.Lerp);

    public static Tween Vector(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds) =>
        new ValueTween<Vector3>(get, set, to, seconds, Vector3.Lerp);

    public static Tween Color(Func<Color> get, Action<Color> set, Color to, float seconds) =>
        new ValueTween<Color>(get, set, to, seconds, Engine.Color.Lerp);

    /// <summary>Calls the step with the eased part of the time, from 0 to exactly 1.</summary>
    public static Tween Run(float seconds, Action<float> step) => Float(static () => 0, step, 1, seconds);

    /// <summary>Ends it now; its kill callback follows inside the call, the completion callback does not.</summary>
    /// <param name="complete">Goes to the end first, with all callbacks on the way. Endless loops end their current pass.</param>
    public void Kill(bool complete = false)
    {
        // In its own completion callback it is as good as over.
        if (isOver || (isDone && Parent is null))
            return;
        if (!complete)
        {
            End();
            return;
        }
        if (isDone)
            return;
        if (PassLength > Tolerance)
            Loops = (int)(Math.Max(position - StartDelay + Tolerance, 0) / PassLength) + 1;
        AdvanceTo(Length);
    }

    /// <summary>Holds it until <see cref="Play"/>. Inside a sequence only the sequence can be held.</summary>
    public void Pause() => IsPaused = true;

    public void Play() => IsPaused = false;

    internal void Tick(double seconds)
    {
        if (IsLost)
            Drop();
        else if (!IsPaused)
            AdvanceTo(Math.Min(position + seconds, IsEndless && Input.IsIdleIn(PassLength) ? EndOfPass() : double.PositiveInfinity));
    }

    private double EndOfPass() =>
        PassLength <= Tolerance ? double.PositiveInfinity : StartDelay + PassLength * Math.Ceiling((Math.Max(position - StartDelay, 0) - Tolerance) / PassLength);

    internal void PlaceInto(Sequence sequence)
    {
        if (Parent is not null)
            throw new InvalidOperationException("This tween stands in a sequence already.");
        for (Tween? around = sequence; around is not null; around = around.Parent)
            if (around == this)
                throw new InvalidOperationException("A sequence can't be placed into itself.");
        // A tween that plays already begins anew at its place in the sequence.
        Rewind();
        Parent = sequence;
    }

    internal void AdvanceTo(double time)
    {
        if (!IsActive)
            return;
        if (IsLost)
        {
            Drop();
            return;
        }
        position = time;
        if (!HasBegun)
        {
            if (time < StartDelay - Tolerance)
                return;
            HasBegun = true;
            Begin();
            Call(Started);
            if (!IsActive)
                return;
        }
        var isAtEnd = PlayTo(Math.Max(time - StartDelay, 0));
        if (!IsActive)
            return;
        Call(Updated);
        if (!isAtEnd || !IsActive)
            return;
        isDone = true;
        Call(Completed);
        if (Parent is null)
            End();
    }

    /// <summary>Back to before the start, for the next pass of the sequence around it.</summary>
    internal void Rewind()
    {
        if (isOver)
            return;
        if (HasBegun && !IsLost)
            Reset();
        position = 0;
        HasBegun = isDone = false;
    }

    /// <summary>For good, with the kill callbacks of all inside first.</summary>
    internal void End()
    {
        if (isOver)
            return;
        isOver = true;
        EndInner();
        if (!IsLost)
            Call(Killed);
    }

    /// <summary>Target or owner are gone, and with them whoever the callbacks were for.</summary>
    internal virtual void Drop() => isOver = true;

    internal virtual int KillTarget(EngineObject target)
    {
        if (Target != target || isOver)
            return 0;
        Kill();
        return 1;
    }

    protected virtual void Begin() { }

    /// <param name="time">Since the end of the delay.</param>
    /// <returns>True at the end of the last pass.</returns>
    protected abstract bool PlayTo(double time);

    protected virtual void Reset() { }

    protected virtual void EndInner() { }

    protected float Eased(float part) => EaseCurve is { } curve ? curve.Evaluate(part * curve.Length) : Easing.At(EaseKind ?? Easing.Default, part);

    internal static double ValidSeconds(float seconds) => float.IsFinite(seconds) && seconds > 0 ? seconds : 0;

    private void Call(Action? callbacks) => Callbacks.Run(callbacks, Target ?? Owner);
}
