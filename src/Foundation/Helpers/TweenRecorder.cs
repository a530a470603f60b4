namespace Quorvel;

/// <summary>The tweens that belong to one view or stage, to be ended together.</summary>
public sealed class TweenRecorder
{
    private readonly List<Tween> tweens = [];

    public void RecordTween(Tween? tween)
    {
        if (tween is not null && !tweens.Contains(tween))
            tweens.Add(tween);
    }

    /// <summary>Calls back after so many seconds of game time, unless it is killed by then.</summary>
    public Tween DODelay(float duration, Action? callback)
    {
        var delay = Tweens.Call(duration, callback ?? (static () => { }));
        RecordTween(delay);
        return delay;
    }

    /// <summary>Forgets them; they play on.</summary>
    public void Clear() => tweens.Clear();

    /// <summary>None is completed.</summary>
    public void KillAllTweens()
    {
        // A kill callback may record anew.
        var recorded = tweens.ToArray();
        tweens.Clear();
        foreach (var tween in recorded)
            tween.Kill();
    }
}
