using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A picture. The garbage collector releases its memory; nobody counts references.</summary>
public sealed class Texture(SKImage image) : EngineObject
{
    public SKImage Image { get; } = image;

    public int Width => Image.Width;

    public int Height => Image.Height;
}
