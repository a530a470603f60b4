namespace Quorvel.PostProcessing;

/// <summary>One change of a camera's whole picture, as a volume describes it. Too weak to be seen, it costs nothing.</summary>
public abstract class PostProcessSettings
{
    private bool isEnabled = true;

    [Field("enabled")]
    public bool Enabled
    {
        get => isEnabled;
        set
        {
            isEnabled = value;
            Refresh();
        }
    }

    internal abstract CameraEffect Effect { get; }

    /// <summary>Whether it would show.</summary>
    protected virtual bool HasStrength => true;

    protected void Refresh() => Effect.IsOn = isEnabled && HasStrength;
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
    private readonly ShaderEffect shader = new(new Material(Shaders.Gray)) { IsOn = false };

    /// <summary>0…1.</summary>
    [Field("intensity")]
    public float Intensity
    {
        get => shader.Material.GetFloat("_Intensity");
        set
        {
            shader.Material.SetFloat("_Intensity", value);
            Refresh();
        }
    }

    internal override CameraEffect Effect => shader;

    protected override bool HasStrength => Intensity > 0;
}

public sealed class GrayscaleWithHue : PostProcessSettings
{
    private readonly ShaderEffect shader = new(new Material(Shaders.GrayWithHue));

    /// <summary>0…1.</summary>
    [Field("intensity")]
    public float Intensity
    {
        get => shader.Material.GetFloat("_Intensity");
        set => shader.Material.SetFloat("_Intensity", value);
    }

    [Field("color")]
    public Color Color
    {
        get => shader.Material.Color;
        set => shader.Material.Color = value;
    }

    internal override CameraEffect Effect => shader;
}

/// <summary>A colour over everything, as strong as its alpha.</summary>
public sealed class SceneColorMask : PostProcessSettings
{
    private readonly ShaderEffect shader = new(new Material(Shaders.ColorMask) { Color = Color.Clear });

    [Field("color")]
    public Color Color
    {
        get => shader.Material.Color;
        set => shader.Material.Color = value;
    }

    internal override CameraEffect Effect => shader;
}
