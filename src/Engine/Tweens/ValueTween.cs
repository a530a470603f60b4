namespace Fablet.Engine;

internal sealed class ValueTween<T>(Func<T> get, Action<T> set, T to, float seconds, Func<T, T, float, T> mix) : Tween
{
    private readonly double duration = ValidSeconds(seconds);
    private T from = default!;
    private bool hasStart, isBroken;

    internal override double PassLength => duration;

    protected override void Begin()
    {
        // Later passes start where the first one did.
        if (hasStart)
            return;
        hasStart = true;
        try { from = get(); }
        catch (Exception exception) { Break(exception); }
    }

    protected override bool PlayTo(double time)
    {
        var isAtEnd = time >= duration * Passes - Tolerance;
        Apply(isAtEnd ? 1 : (float)(time % duration / duration));
        return isAtEnd;
    }

    protected override void Reset()
    {
        if (!isBroken)
            Set(from);
    }

    private void Apply(float part)
    {
        if (isBroken)
            return;
        var eased = Eased(part);
        Set(eased == 1 ? to : mix(from, to, eased));
    }

    private void Set(T value)
    {
        try { set(value); }
        catch (Exception exception) { Break(exception); }
    }

    // Its time still passes and its completion still comes: a story may wait for it.
    private void Break(Exception exception)
    {
        isBroken = true;
        Log.Exception(exception, Target ?? Owner);
    }
}

/// <summary>Only time, for waits and calls.</summary>
internal sealed class WaitTween(float seconds) : Tween
{
    private readonly double duration = ValidSeconds(seconds);

    internal override double PassLength => duration;

    protected override bool PlayTo(double time) => time >= duration * Passes - Tolerance;
}
