/// <summary>
/// Keeps a blurred copy of all that shows up to its camera, for glass in front of it. While it is on, every change behind the glass draws the
/// whole frame anew.
/// </summary>
public sealed class RenderTextureBlur : Component
{
    /// <summary>What is blurred needs no more points.</summary>
    private const int Reduction = 4;

    /// <summary>Each time blurs twice.</summary>
    [Field] private int blitLoopTimes = 2;

    /// <summary>Radius of one blur in pixels of the reference screen.</summary>
    [Field] private float blurSize = 12;

    private BlurredCopyEffect? effect;

    /// <summary>Null while it is off.</summary>
    public RenderTexture? BlurRenderTexture { get; private set; }

    protected override void OnEnable()
    {
        if (Get<Camera>() is not { } camera)
            return;
        BlurRenderTexture = new RenderTexture(Screen.Width / Reduction, Screen.Height / Reduction);
        camera.AddEffect(effect = new BlurredCopyEffect(BlurRenderTexture) { Size = blurSize, Times = 2 * blitLoopTimes });
    }

    protected override void OnDisable()
    {
        if (effect is not null)
            Get<Camera>()?.RemoveEffect(effect);
        (effect, BlurRenderTexture) = (null, null);
    }
}
