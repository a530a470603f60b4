using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Changes the finished picture of a camera. While it is not active it costs nothing.</summary>
public abstract class CameraEffect
{
    private bool isOn = true;

    /// <summary>Its own switch.</summary>
    public bool IsOn
    {
        get => isOn;
        set
        {
            isOn = value;
            Redraw.Request();
        }
    }

    /// <summary>Off, or so weak that nobody would see it: then it is left out.</summary>
    public virtual bool IsActive => isOn;

    /// <summary>It only looks at the picture: what changes on top of its camera leaves it nothing to do.</summary>
    internal virtual bool LeavesPicture => false;

    /// <summary>Sets the paint up so that the picture, drawn with it at its place, is the changed one. Answers what to dispose afterwards.</summary>
    internal abstract IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area);
}

/// <summary>Runs a shader over the picture.</summary>
public class ShaderEffect(Material material) : CameraEffect
{
    public Material Material { get; } = material;

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        using var source = picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        return paint.Shader = Material.Shader!.Over(source, new Vector2(area.Width, area.Height), Material, SKMatrix.CreateTranslation(area.Left, area.Top));
    }
}

public class BlurEffect : CameraEffect
{
    private const float ReferenceHeight = 1920;
    private float size;
    private int times = 1;

    /// <summary>Radius of one pass in pixels of the reference screen, so that it looks the same in every window.</summary>
    public float Size
    {
        get => size;
        set
        {
            size = value;
            Redraw.Request();
        }
    }

    public int Times
    {
        get => times;
        set
        {
            times = value;
            Redraw.Request();
        }
    }

    public override bool IsActive => base.IsActive && size > 0 && times > 0;

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        // Repeated blurs add up like this, and one wide pass is much cheaper.
        var spread = size * MathF.Sqrt(times) * area.Height / ReferenceHeight;
        return paint.ImageFilter = SKImageFilter.CreateBlur(spread, spread, SKShaderTileMode.Clamp);
    }
}
