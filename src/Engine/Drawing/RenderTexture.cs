using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A texture that cameras draw into. Main thread only. Starts out transparent.</summary>
public sealed class RenderTexture : Texture
{
    private readonly Drawing drawing;

    public RenderTexture(int width, int height)
    {
        Width = Math.Max(1, width);
        Height = Math.Max(1, height);
        drawing = new Drawing(Surfaces.Create(Width, Height));
        Surfaces.DisposeAfter(this, drawing);
    }

    public override int Width { get; }

    public override int Height { get; }

    /// <summary>What was drawn last. Good until the next drawing.</summary>
    public override SKImage Image => drawing.Picture;

    /// <summary>The frame in which a camera last started a new picture here.</summary>
    internal int LastPass { get; set; }

    /// <summary>The same one as long as the size fits: for pictures that are drawn in each frame.</summary>
    internal static RenderTexture Fit(RenderTexture? texture, int width, int height) =>
        texture is not null && (texture.Width, texture.Height) == (Math.Max(1, width), Math.Max(1, height)) ? texture : new RenderTexture(width, height);

    internal SKSurface BeginDrawing() => drawing.Begin();

    /// <summary>Both may lie on the graphics card, so the collector must not end either of them by itself.</summary>
    private sealed class Drawing(SKSurface surface) : IDisposable
    {
        private SKImage? picture;

        public SKImage Picture => picture ??= surface.Snapshot();

        public SKSurface Begin()
        {
            // While a snapshot lives, drawing would first copy the whole surface.
            picture?.Dispose();
            picture = null;
            return surface;
        }

        public void Dispose()
        {
            picture?.Dispose();
            surface.Dispose();
        }
    }
}
