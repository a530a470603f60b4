namespace Fablet.Engine;

/// <summary>A tween that a template sets up and the view plays by its id.</summary>
public sealed class TweenAnimation : Component
{
    [Field("target")] private SceneObject? target;
    [Field("property")] private AnimatedKind property = AnimatedKind.X;
    [Field("from")] private float from = float.NaN;
    [Field("to")] private float to;
    [Field("duration")] private float seconds = 0.3f;
    [Field("delay")] private float delay;
    [Field("ease")] private Curve? ease;
    private AnimatedProperty? animated;
    private Tween? tween;

    [Field("id")]
    public string Id { get; private set; } = "";

    [Field("started")]
    public UIEvent Started { get; private set; } = new();

    [Field("completed")]
    public UIEvent Completed { get; private set; } = new();

    /// <summary>Plays it from the start if that is its id. One without a "from" starts where the target stands.</summary>
    public void Restart(string id)
    {
        if (id != Id)
            return;
        Kill();
        var item = target.Alive() ? target : Object;
        animated ??= AnimatedProperty.Of(item, property);
        if (animated is not { } value)
        {
            Log.Warning($"[TweenAnimation] \"{Id}\" can't move {property} of {item}.", this);
            return;
        }
        if (!float.IsNaN(from))
            value.Number = from;
        tween = Tween.Float(() => value.Number, number => value.Number = number, to, seconds).Delay(delay).Ease(ease).For(item)
            .OnStart(Started.Invoke).OnComplete(Completed.Invoke);
    }

    /// <summary>Without completing it.</summary>
    public void Kill() => tween?.Kill();
}
