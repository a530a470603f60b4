using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Leaves the picture as it is, and keeps a blurred copy of every frame in a texture, which may be smaller.</summary>
public sealed class BlurredCopyEffect(RenderTexture copy) : BlurEffect
{
    internal override bool LeavesPicture => true;

    internal override void Run(SKSurface surface, SKRectI area, Camera camera) => BlurInto(copy, surface, area);
}
