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
