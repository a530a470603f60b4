namespace Fablet.Engine;

/// <summary>What can be said about a tween or sequence after making it. Each answers the tween itself, so that they chain.</summary>
public static class TweenOptions
{
    public static T Ease<T>(this T tween, Ease ease) where T : Tween
    {
        tween.EaseKind = ease;
        tween.EaseCurve = null;
        return tween;
    }

    /// <summary>Null leaves the ease as it is.</summary>
    public static T Ease<T>(this T tween, Curve? curve) where T : Tween
    {
        tween.EaseCurve = curve ?? tween.EaseCurve;
        return tween;
    }

    /// <summary>Once, before the first pass.</summary>
    public static T Delay<T>(this T tween, float seconds) where T : Tween
    {
        tween.StartDelay = Tween.ValidSeconds(seconds);
        return tween;
    }

    /// <param name="times">-1: until it is killed.</param>
    public static T Loop<T>(this T tween, int times = -1) where T : Tween
    {
        tween.Loops = times;
        return tween;
    }

    /// <summary>Plays in real time. Inside a sequence only the sequence's own clock counts.</summary>
    public static T IgnoreTimeScale<T>(this T tween) where T : Tween
    {
        tween.UsesRealTime = true;
        return tween;
    }

    /// <summary>What it changes: <see cref="Tweens.KillTarget"/> finds it by that, and it ends in silence when the target is destroyed.</summary>
    public static T For<T>(this T tween, EngineObject target) where T : Tween
    {
        tween.Target = target;
        return tween;
    }

    /// <summary>Ends in silence when the owner is destroyed.</summary>
    public static T OwnedBy<T>(this T tween, EngineObject owner) where T : Tween
    {
        tween.Owner = owner;
        return tween;
    }

    /// <summary>After the delay, when the start value was read.</summary>
    public static T OnStart<T>(this T tween, Action action) where T : Tween
    {
        tween.Started += action;
        return tween;
    }

    /// <summary>In every frame in which it plays, after the value was set.</summary>
    public static T OnUpdate<T>(this T tween, Action action) where T : Tween
    {
        tween.Updated += action;
        return tween;
    }

    public static T OnComplete<T>(this T tween, Action action) where T : Tween
    {
        tween.Completed += action;
        return tween;
    }

    /// <summary>Once, however it ends, after the completion callback. For what stands in a sequence that is when the whole ends.</summary>
    public static T OnKill<T>(this T tween, Action action) where T : Tween
    {
        tween.Killed += action;
        return tween;
    }
}
