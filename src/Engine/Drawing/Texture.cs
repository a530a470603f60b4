using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A picture. The garbage collector releases its memory; nobody counts references.</summary>
public class Texture : EngineObject
{
    private readonly SKImage? image;

    public Texture(SKImage image) => this.image = image;

    private protected Texture() { }

    public virtual SKImage Image => image!;

    /// <summary>It will be shown soon: what that takes begins on other threads.</summary>
    public virtual void Prepare() { }

    /// <summary>It will be shown at half its size or less: what that takes is done on another thread.</summary>
    public virtual void PrepareSmall() { }

    /// <summary>False while it is still read on other threads: whoever draws it now holds up the frame.</summary>
    public virtual bool IsReady => true;

    public virtual int Width => Image.Width;

    public virtual int Height => Image.Height;
}
