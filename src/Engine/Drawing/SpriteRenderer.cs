using System.Numerics;

namespace Fablet.Engine;

/// <summary>Shows a sprite in the world, 100 of its pixels to the unit, its pivot at the object. A negative scale mirrors it.</summary>
public class SpriteRenderer : Renderer
{
    private Sprite? sprite;
    private Vector2 size;
    private bool isTiled;

    /// <summary>Null with a <see cref="Size"/>: a plain rectangle in the colour.</summary>
    [Field("sprite")]
    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            Redraw.Change(ref sprite, value, Object);
            if (Object is { ActiveInHierarchy: true })
                value?.Texture.Prepare();
        }
    }

    /// <summary>Units; 0: as the sprite is. With borders the corners keep their size.</summary>
    [Field("size")]
    public Vector2 Size
    {
        get => size;
        set => Redraw.Change(ref size, value, Object);
    }

    /// <summary>Repeats the sprite over <see cref="Size"/> instead of stretching it.</summary>
    [Field("isTiled")]
    public bool IsTiled
    {
        get => isTiled;
        set => Redraw.Change(ref isTiled, value, Object);
    }

    public override Rect Bounds
    {
        get
        {
            var full = size != default ? size : sprite is null ? default : sprite.Size / Sprite.PixelsPerUnit;
            var pivot = sprite?.Pivot ?? new Vector2(0.5f);
            return new Rect(-pivot.X * full.X, -pivot.Y * full.Y, full.X, full.Y);
        }
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        sprite?.Texture.Prepare();
    }

    internal override void Paint(Painter painter)
    {
        var area = Bounds;
        if (sprite is null)
        {
            painter.Fill(area, Material is null ? Color : Color * Material.Color);
            return;
        }
        if (!sprite.Alive())
            return;

        var offset = Material?.TextureOffset ?? default;
        if (isTiled || offset != default)
            painter.DrawTiled(sprite, area, isTiled ? sprite.Size / Sprite.PixelsPerUnit : area.Size, offset, Color, Material);
        else if (sprite.Border != default && size != default)
        {
            // Borders are in pixels, so the painter has to count in pixels too.
            painter.Push(Matrix3x2.CreateScale(1 / Sprite.PixelsPerUnit));
            painter.DrawSliced(sprite, new Rect(area.X * Sprite.PixelsPerUnit, area.Y * Sprite.PixelsPerUnit,
                area.Width * Sprite.PixelsPerUnit, area.Height * Sprite.PixelsPerUnit), Color, Material);
            painter.Pop();
        }
        else
            painter.Draw(sprite, area, Color, Material);
    }
}
