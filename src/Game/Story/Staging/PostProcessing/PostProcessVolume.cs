namespace Quorvel.PostProcessing;

/// <summary>Changes the pictures of the cameras that see its layer, while it is active.</summary>
public sealed class PostProcessVolume : Component
{
    private static readonly List<PostProcessVolume> Active = [];

    [Field] private AmbientOcclusion? AmbientOcclusion;
    [Field] private DepthOfField? DepthOfField;
    [Field] private GaussianBlur? GaussianBlur;
    [Field] private Grayscale? Grayscale;
    [Field] private GrayscaleWithHue? GrayscaleWithHue;
    [Field] private SceneColorMask? SceneColorMask;

    /// <summary>0: it changes nothing.</summary>
    [Field("weight")] public float Weight { get; set; } = 1;

    /// <summary>Those that this volume describes, in the order in which they change the picture.</summary>
    internal IEnumerable<PostProcessSettings> Settings =>
        new PostProcessSettings?[] { AmbientOcclusion, DepthOfField, GaussianBlur, Grayscale, GrayscaleWithHue, SceneColorMask }.OfType<PostProcessSettings>();

    /// <summary>Null when the volume doesn't describe it.</summary>
    public T? GetSetting<T>() where T : PostProcessSettings => Settings.OfType<T>().FirstOrDefault();

    /// <summary>Adds those that a camera with this mask is subject to.</summary>
    internal static void Collect(int layerMask, List<PostProcessVolume> found)
    {
        foreach (var volume in Active)
            if (volume.Weight > 0 && (layerMask & 1 << volume.Object.Layer) != 0)
                found.Add(volume);
    }

    protected override bool KeepsLayer => true;

    protected override void OnEnable() => Active.Add(this);

    protected override void OnDisable() => Active.Remove(this);
}
