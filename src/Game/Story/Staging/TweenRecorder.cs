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
