using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Leaves the picture as it is, and keeps a blurred copy of every frame in a texture, which may be smaller.</summary>
public sealed class BlurredCopyEffect(RenderTexture copy) : BlurEffect
{
    private bool hasCopied;

    internal override bool LeavesPicture => true;

    internal override bool CanWait => hasCopied;

    internal override void Run(SKSurface surface, SKRectI area, Camera camera)
    {
        BlurInto(copy, surface, area);
        hasCopied = true;
    }
}
