namespace Fablet.Engine;

/// <summary>
/// Plays tweens and other sequences one after another, side by side or at set times. Callbacks come in the order of their times, also when
/// several fall into one frame. An empty sequence completes like any other. An ease bends the time of the whole; without one it runs evenly.
/// Endless loops play one pass when they stand inside.
/// </summary>
public sealed class Sequence : Tween
{
    private readonly List<Item> items = [], byTime = [];
    private double passLength, played;
    private int pass;
    private bool isArranged = true;

    private enum Placing { After, With, At }

    internal override double PassLength
    {
        get
        {
            Arrange();
            return passLength;
        }
    }

    protected override double NextPlayMoment
    {
        get
        {
            if (IsBent)
                return PassLength * Passes;
            var next = NextInPass();
            return pass * PassLength + (next < double.PositiveInfinity ? next : PassLength);
        }
    }

    private bool IsBent => EaseCurve is not null || EaseKind is not (null or Ease.Linear);

    /// <summary>At the end of all that is placed so far. Null and ended tweens are left out.</summary>
    public Sequence Append(Tween? tween) => Place(tween, Placing.After, 0);

    /// <summary>Together with what was placed last.</summary>
    public Sequence Join(Tween? tween) => Place(tween, Placing.With, 0);

    /// <param name="at">Seconds from the start of this sequence.</param>
    public Sequence Insert(float at, Tween? tween) => Place(tween, Placing.At, ValidSeconds(at));

    public Sequence AppendInterval(float seconds) => Append(new WaitTween(seconds));

    public Sequence AppendCallback(Action callback) => Append(new WaitTween(0).OnComplete(callback));

    public Sequence InsertCallback(float at, Action callback) => Insert(at, new WaitTween(0).OnComplete(callback));

    internal override void Drop()
    {
        base.Drop();
        foreach (var item in items)
            item.Tween.Drop();
    }

    internal override int KillTarget(EngineObject target)
    {
        var killed = base.KillTarget(target);
        for (var i = 0; i < items.Count; i++)
            killed += items[i].Tween.KillTarget(target);
        return killed;
    }

    protected override bool PlayTo(double time)
    {
        time = Bend(time);
        // From moment to moment: however long the frame, callbacks come in the order of their times.
        while (IsActive)
        {
            var passStart = pass * PassLength;
            var next = NextInPass();
            var isPlayedOut = double.IsPositiveInfinity(next);
            if (passStart + (isPlayedOut ? PassLength : next) > time + Tolerance)
            {
                PlayItems(time - passStart);
                return false;
            }
            if (!isPlayedOut)
                PlayItems(next);
            else if (pass + 1 >= Passes)
                return true;
            else
            {
                pass++;
                RewindItems();
            }
        }
        return false;
    }

    protected override void Reset()
    {
        RewindItems();
        pass = 0;
        played = 0;
    }

    protected override void EndInner()
    {
        for (var i = 0; i < items.Count; i++)
            items[i].Tween.End();
    }

    private Sequence Place(Tween? tween, Placing placing, double at)
    {
        if (tween is not { IsActive: true })
            return this;
        if (!IsActive)
            throw new InvalidOperationException("This sequence has ended: nothing placed into it would ever play.");
        tween.PlaceInto(this);
        items.Add(new Item(tween, placing, at));
        for (Tween? around = this; around is Sequence sequence; around = around.Parent)
            sequence.isArranged = false;
        return this;
    }

    /// <summary>Late, since tweens get their options after they were placed.</summary>
    private void Arrange()
    {
        if (isArranged)
            return;
        isArranged = true;
        double end = 0, last = 0;
        foreach (var item in items)
        {
            last = item.Placing switch
            {
                Placing.After => end,
                Placing.With => last,
                _ => item.At,
            };
            // What plays already stays where it is when more is placed before it.
            if (!item.Tween.HasBegun)
                item.Start = last;
            end = Math.Max(end, item.Start + item.Tween.Length);
        }
        passLength = end;

        // What starts together keeps the order in which it was placed.
        byTime.Clear();
        foreach (var item in items)
        {
            var place = byTime.Count;
            while (place > 0 && byTime[place - 1].Start > item.Start)
                place--;
            byTime.Insert(place, item);
        }
    }

    private double NextInPass()
    {
        Arrange();
        var next = double.PositiveInfinity;
        foreach (var item in items)
            if (item.Tween.IsActive)
                next = Math.Min(next, item.Start + item.Tween.NextMoment);
        return next;
    }

    private void PlayItems(double time)
    {
        Arrange();
        // Callbacks may place more, so no enumerator.
        for (var i = 0; i < byTime.Count && IsActive && byTime[i].Start <= time + Tolerance; i++)
            byTime[i].Tween.AdvanceTo(Math.Max(time - byTime[i].Start, 0));
    }

    private void RewindItems()
    {
        for (var i = byTime.Count - 1; i >= 0; i--)
            byTime[i].Tween.Rewind();
    }

    private double Bend(double time)
    {
        if (!IsBent || PassLength <= Tolerance || time >= PassLength * Passes - Tolerance)
            return time;
        var whole = Math.Floor(time / PassLength);
        var part = Eased((float)(time / PassLength - whole));
        // Time can't run backwards, even where the curve does.
        return played = Math.Max(played, (whole + Math.Clamp(part, 0, 1)) * PassLength);
    }

    private sealed class Item(Tween tween, Placing placing, double at)
    {
        public readonly Tween Tween = tween;
        public readonly Placing Placing = placing;
        public readonly double At = at;
        public double Start;
    }
}
