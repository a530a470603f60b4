using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A picture. The garbage collector releases its memory; nobody counts references.</summary>
public class Texture : EngineObject
{
    private readonly SKImage? image;

    public Texture(SKImage image) => this.image = image;

    private protected Texture() { }

    public virtual SKImage Image => image!;

    public virtual int Width => Image.Width;

    public virtual int Height => Image.Height;
}
