namespace Fablet.Engine;

/// <summary>All that plays.</summary>
public static class Tweens
{
    private static readonly List<Tween> Playing = [];

    static Tweens() => GameLoop.OnReset(Reset);

    /// <summary>Calls back after so many seconds, in a later frame even for 0.</summary>
    public static Tween Call(float delay, Action action) => new WaitTween(delay).OnComplete(action);

    /// <summary>Ends all tweens of that very object, inside sequences too, whose other members go on.</summary>
    /// <returns>How many there were.</returns>
    public static int KillTarget(EngineObject target)
    {
        var killed = 0;
        for (var i = 0; i < Playing.Count; i++)
            if (Playing[i].Parent is null)
                killed += Playing[i].KillTarget(target);
        return killed;
    }

    internal static void Add(Tween tween) => Playing.Add(tween);

    internal static void Run()
    {
        // Tweens made on the way wait for the next frame, as do those that the rest of this frame made.
        var end = Playing.Count;
        for (var i = 0; i < end; i++)
            if (Playing[i] is { Parent: null } tween && tween.MadeInFrame != Time.FrameCount)
                tween.Tick(tween.UsesRealTime ? Time.RealDelta : Time.Delta);
        Playing.RemoveAll(static tween => tween.Parent is not null || !tween.IsActive);
    }

    private static void Reset() => Playing.Clear();
}
