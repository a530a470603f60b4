namespace Quorvel.PostProcessing;

/// <summary>One change of a camera's whole picture, as a volume describes it. Too weak to be seen, it costs nothing.</summary>
public abstract class PostProcessSettings
{
    [Field("enabled")]
    public bool Enabled
    {
        get => Effect.IsOn;
        set => Effect.IsOn = value;
    }

    internal abstract CameraEffect Effect { get; }
}

/// <summary>Whoever stands before the picture gets a soft shade around them, as where little light gets in between.</summary>
public sealed class AmbientOcclusion : PostProcessSettings
{
    private readonly OcclusionEffect shade = new();

    /// <summary>What a light shines on stays bright; only the rest gets darker.</summary>
    [Field("ambientOnly")]
    public bool AmbientOnly
    {
        get => shade.AmbientOnly;
        set => shade.AmbientOnly = value;
    }

    [Field("color")]
    public Color Color
    {
        get => shade.Color;
        set => shade.Color = value;
    }

    /// <summary>0: none, 1: half dark at the edges of people, 4: nearly black.</summary>
    [Field("intensity")]
    public float Intensity
    {
        get => shade.Intensity;
        set => shade.Intensity = value;
    }

    /// <summary>How thick people seem: the thicker, the wider their shade.</summary>
    [Field("thicknessModifier")]
    public float ThicknessModifier
    {
        get => shade.Thickness;
        set => shade.Thickness = value;
    }

    internal override CameraEffect Effect => shade;
}

/// <summary>The lens is focused on whoever stands before the picture, so all that lies behind them is out of focus.</summary>
public sealed class DepthOfField : PostProcessSettings
{
    private readonly BlurEffect blur = new();
    private float focalLength;

    /// <summary>Millimetres, as on a photographer's lens: with 50 the picture is a little soft, with 135 only its colours are left.</summary>
    [Field("focalLength")]
    public float FocalLength
    {
        get => focalLength;
        set
        {
            focalLength = value;
            // A point out of focus becomes a disc that grows with the square of the length.
            blur.Size = value * value / 500;
        }
    }

    internal override CameraEffect Effect => blur;
}

public sealed class GaussianBlur : PostProcessSettings
{
    private readonly BlurEffect blur = new() { Times = 0 };
    private int times;

    /// <summary>Radius of one pass in pixels of the reference screen.</summary>
    [Field("blurSize")]
    public float BlurSize
    {
        get => blur.Size;
        set => blur.Size = value;
    }

    /// <summary>Fewer where the game runs slowly.</summary>
    [Field("blurTimes")]
    public int BlurTimes
    {
        get => times;
        set
        {
            times = value;
            blur.Times = (QualityControl.EQualityLevel)QualityControl.Instance.QualityLevel switch
            {
                QualityControl.EQualityLevel.Low => value / 2,
                QualityControl.EQualityLevel.VeryLow or QualityControl.EQualityLevel.Unknown => value / 4,
                _ => value,
            };
        }
    }

    internal override CameraEffect Effect => blur;
}

public sealed class Grayscale : PostProcessSettings
{
    private readonly GrayEffect gray = new();

    /// <summary>0…1.</summary>
    [Field("intensity")]
    public float Intensity
    {
        get => gray.Intensity;
        set => gray.Intensity = value;
    }

    internal override CameraEffect Effect => gray;
}

public sealed class GrayscaleWithHue : PostProcessSettings
{
    private readonly GrayEffect gray = new();

    /// <summary>0…1.</summary>
    [Field("intensity")]
    public float Intensity
    {
        get => gray.Intensity;
        set => gray.Intensity = value;
    }

    [Field("color")]
    public Color Color
    {
        get => gray.Hue;
        set => gray.Hue = value;
    }

    internal override CameraEffect Effect => gray;
}

/// <summary>A colour over everything, as strong as its alpha.</summary>
public sealed class SceneColorMask : PostProcessSettings
{
    private readonly ColorMaskEffect mask = new();

    [Field("color")]
    public Color Color
    {
        get => mask.Color;
        set => mask.Color = value;
    }

    internal override CameraEffect Effect => mask;
}
