namespace Fablet.Engine;

/// <summary>What a step routine can yield, besides another routine's steps. Waits carry no state: one can be shared by a whole class.</summary>
public abstract record Wait
{
    /// <summary>The routine goes on in the next frame.</summary>
    public static Wait NextFrame { get; } = new FrameWait();

    /// <summary>After drawing.</summary>
    public static Wait EndOfFrame { get; } = new EndOfFrameWait();

    /// <summary>Game time. 0 still waits one frame.</summary>
    public static Wait Seconds(float seconds) => new SecondsWait(seconds, IsReal: false);

    public static Wait RealSeconds(float seconds) => new SecondsWait(seconds, IsReal: true);

    /// <summary>Asked once a frame, from the next one on.</summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);

    public static Wait While(Func<bool> condition) => new ConditionWait(() => !condition());

    /// <summary>Until the task has ended, however it ended: look at the task for its outcome.</summary>
    public static Wait For(Task task) => new ConditionWait(() => task.IsCompleted);

    internal sealed record FrameWait : Wait;

    internal sealed record EndOfFrameWait : Wait;

    internal sealed record SecondsWait(float Duration, bool IsReal) : Wait;

    internal sealed record ConditionWait(Func<bool> Condition) : Wait;
}
