using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A texture that cameras draw into. Main thread only. Starts out transparent.</summary>
public sealed class RenderTexture : Texture
{
    private readonly SKSurface surface;
    private SKImage? picture;

    public RenderTexture(int width, int height)
    {
        Width = Math.Max(1, width);
        Height = Math.Max(1, height);
        surface = Surfaces.Create(Width, Height);
        Surfaces.DisposeAfter(this, surface);
    }

    public override int Width { get; }

    public override int Height { get; }

    /// <summary>What was drawn last. Good until the next drawing.</summary>
    public override SKImage Image => picture ??= surface.Snapshot();

    /// <summary>The frame in which a camera last started a new picture here.</summary>
    internal int LastPass { get; set; }

    internal SKSurface BeginDrawing()
    {
        // While a snapshot lives, drawing would first copy the whole surface.
        picture?.Dispose();
        picture = null;
        return surface;
    }
}
