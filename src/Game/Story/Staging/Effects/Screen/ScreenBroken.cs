/// <summary>Breaks the picture of a camera into shards: of the one that it stands on, or hangs below.</summary>
public sealed class ScreenBroken : Component
{
    /// <summary>How far the shards lie apart, in widths of the screen.</summary>
    [Field] private float NormalScale;

    /// <summary>How bright the edges of the shards are.</summary>
    [Field] private float LuminanceScale = 0.25f;

    private readonly BrokenEffect effect = new();
    private Camera? camera;

    protected override void OnEnable()
    {
        camera = Object.GetInParents<Camera>();
        OnLateUpdate();
        camera?.AddEffect(effect);
    }

    /// <summary>After the animation.</summary>
    protected override void OnLateUpdate() => (effect.Scale, effect.Luminance) = (NormalScale, LuminanceScale);

    protected override void OnDisable() => camera?.RemoveEffect(effect);
}
