using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A part of a texture that scenes and views show. 100 pixels = 1 unit.</summary>
public sealed class Sprite : EngineObject
{
    public const float PixelsPerUnit = 100;

    public Sprite(Texture texture, SKRectI? area = null)
    {
        Texture = texture;
        Area = area ?? new SKRectI(0, 0, texture.Width, texture.Height);
        Size = new Vector2(Area.Width, Area.Height);
    }

    public Texture Texture { get; }

    /// <summary>In texture pixels, from the top left. Neighbours need two pixels of room, since smoothing looks a little beyond the edge.</summary>
    public SKRectI Area { get; }

    /// <summary>Authored size in pixels, which can differ from the stored one: pictures may be kept smaller than shown.</summary>
    public Vector2 Size { get; init; }

    /// <summary>0…1 from the bottom left.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    /// <summary>Nine-slice borders in authored pixels: left, top, right, bottom.</summary>
    public Vector4 Border { get; init; }
}
