using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

public enum FillKind
{
    /// <summary>From the left.</summary>
    Horizontal,

    /// <summary>From below.</summary>
    Vertical,

    /// <summary>Clockwise from the top.</summary>
    Radial,
}

/// <summary>
/// Draws into the current frame. y points up, yet pictures and text stand upright. Transforms, tints and masks are pushed and popped;
/// each holds for all that is drawn until its <see cref="Pop"/>.
/// </summary>
public sealed class Painter
{
    private readonly Stack<Entry> stack = new();
    private readonly SKPaint paint = new() { IsAntialias = true };
    private readonly TintFilters filters = new();
    private SKCanvas canvas = null!;
    private SKMatrix baseMatrix;
    private Entry now;

    /// <summary>
    /// The same space as here with y down: a point (x, y) stands at (x, -y). For what the painter itself can't draw, with <see cref="PaintOf"/>
    /// for the right colour.
    /// </summary>
    public SKCanvas Canvas => canvas;

    /// <summary>What everything is multiplied with.</summary>
    public Color Tint => now.Tint;

    /// <summary>From the current space to pixels of the picture that is drawn, origin bottom left.</summary>
    public Matrix3x2 Transform => now.Transform;

    /// <summary>Takes another canvas: its pixels from the bottom left are the outermost space.</summary>
    /// <param name="area">Where the picture stands on the canvas.</param>
    internal void Attach(SKCanvas target, SKRectI area)
    {
        canvas = target;
        baseMatrix = SKMatrix.CreateTranslation(area.Left, area.Bottom);
    }

    /// <summary>Opens an empty stack of its own, closed by <see cref="End"/> even if pops are missing.</summary>
    internal void Begin()
    {
        stack.Clear();
        now = new Entry { Transform = Matrix3x2.Identity, Scale = 1, Tint = Color.White, SaveCount = canvas.Save() };
        canvas.SetMatrix(baseMatrix);
    }

    internal void End()
    {
        while (stack.Count > 0)
            Pop();
        canvas.RestoreToCount(now.SaveCount);
    }

    /// <summary>What follows is drawn in a space that the matrix places into the current one.</summary>
    public void Push(in Matrix3x2 transform)
    {
        Enter(canvas.Save());
        SetTransform(transform * now.Transform);
        canvas.Concat(Flipped(transform));
    }

    /// <summary>Stands in a new space from the outermost one, without a way back but <see cref="End"/>.</summary>
    internal void Place(in Matrix3x2 transform)
    {
        SetTransform(transform);
        canvas.SetMatrix(SKMatrix.Concat(baseMatrix, Flipped(transform)));
    }

    public void PushTint(Color tint)
    {
        Enter(saveCount: -1);
        now.Tint *= tint;
    }

    public void PushAlpha(float alpha) => PushTint(Color.White.WithAlpha(alpha));

    /// <summary>Fades what follows as one picture: where parts overlap, the lower ones don't shine through. Dearer than an alpha.</summary>
    /// <param name="area">Holds all that is drawn until the pop.</param>
    public void PushFade(float alpha, Rect area)
    {
        using var fade = new SKPaint { Color = Color.White.WithAlpha(alpha) };
        Enter(canvas.SaveLayer(area.FlippedY(), fade));
    }

    /// <summary>Shows only what lies inside the area.</summary>
    public void PushClip(Rect area, float radius = 0)
    {
        Enter(canvas.Save());
        if (radius <= 0)
            canvas.ClipRect(area.FlippedY(), SKClipOperation.Intersect, antialias: true);
        else
        {
            using var shape = new SKRoundRect(area.FlippedY(), radius);
            canvas.ClipRoundRect(shape, SKClipOperation.Intersect, antialias: true);
        }
    }

    /// <summary>Shows only what lies outside of a circle.</summary>
    public void PushHole(Vector2 center, float radius)
    {
        Enter(canvas.Save());
        using var circle = new SKRoundRect(new SKRect(center.X - radius, -center.Y - radius, center.X + radius, -center.Y + radius), radius);
        canvas.ClipRoundRect(circle, SKClipOperation.Difference, antialias: true);
    }

    /// <summary>Shows only what the picture covers, as strongly as it does.</summary>
    public void PushMask(Sprite shape, Rect area)
    {
        Enter(canvas.Save());
        canvas.ClipRect(area.FlippedY());
        canvas.SaveLayer();
        now.Mask = shape;
        now.MaskArea = area;
    }

    /// <summary>Where <see cref="Return"/> comes back to, whatever was pushed since.</summary>
    internal (int Pushes, int Saves) Mark() => (stack.Count, canvas.SaveCount);

    internal void Return((int Pushes, int Saves) mark)
    {
        while (stack.Count > mark.Pushes)
            Pop();
        canvas.RestoreToCount(mark.Saves);
    }

    /// <summary>Ends the last push.</summary>
    public void Pop()
    {
        if (now.Mask is { } mask)
        {
            using var cut = new SKPaint { BlendMode = SKBlendMode.DstIn };
            DrawSliced(mask, now.MaskArea, cut);
        }
        if (now.SaveCount >= 0)
            canvas.RestoreToCount(now.SaveCount);
        now = stack.Pop();
    }

    /// <summary>A shared fill in this colour times the tint, good until the next call of the painter.</summary>
    public SKPaint PaintOf(Color color)
    {
        paint.Color = color * now.Tint;
        paint.ColorFilter = null;
        paint.Shader = null;
        paint.Style = SKPaintStyle.Fill;
        return paint;
    }

    public void Fill(Rect area, Color color, float radius = 0)
    {
        var fill = PaintOf(color);
        if (radius > 0)
            canvas.DrawRoundRect(area.FlippedY(), radius, radius, fill);
        else
            canvas.DrawRect(area.FlippedY(), fill);
    }

    /// <summary>The whole sprite, stretched over the area.</summary>
    public void Draw(Sprite sprite, Rect area, Color color, Material? material = null)
    {
        if (!Prepare(color, material))
            return;
        if (material?.Shader is null)
            canvas.DrawImage(sprite.Texture.Image, sprite.Area, area.FlippedY(), SamplingFor(sprite, area), paint);
        else
            DrawShaded(sprite, area, material);
    }

    /// <summary>Corners keep their size, edges and middle stretch. Without borders the same as <see cref="Draw"/>.</summary>
    public void DrawSliced(Sprite sprite, Rect area, Color color, Material? material = null, bool fillMiddle = true)
    {
        if (!Prepare(color, material))
            return;
        if (material?.Shader is null)
            DrawSliced(sprite, area, paint, fillMiddle);
        else
            DrawShaded(sprite, area, material);
    }

    /// <summary>The part of the sprite that a bar or a clock shows at this amount, 0…1.</summary>
    /// <param name="reversed">From the other side, or counter-clockwise.</param>
    public void DrawFilled(Sprite sprite, Rect area, Color color, FillKind kind, float amount, bool reversed = false, Material? material = null)
    {
        if (amount <= 0)
            return;
        if (amount >= 1)
        {
            DrawSliced(sprite, area, color, material);
            return;
        }

        canvas.Save();
        switch (kind)
        {
            case FillKind.Horizontal:
                var shownWidth = area.Width * amount;
                canvas.ClipRect((area with { X = reversed ? area.Right - shownWidth : area.X, Width = shownWidth }).FlippedY());
                break;
            case FillKind.Vertical:
                var shownHeight = area.Height * amount;
                canvas.ClipRect((area with { Y = reversed ? area.Top - shownHeight : area.Y, Height = shownHeight }).FlippedY());
                break;
            default:
                var reach = area.Width + area.Height;
                using (var pie = new SKPathBuilder())
                {
                    pie.MoveTo(area.Center.X, -area.Center.Y);
                    pie.ArcTo(new SKRect(area.Center.X - reach, -area.Center.Y - reach, area.Center.X + reach, -area.Center.Y + reach),
                        -90, amount * (reversed ? -360 : 360), forceMoveTo: false);
                    pie.Close();
                    using var path = pie.Detach();
                    canvas.ClipPath(path, SKClipOperation.Intersect, antialias: true);
                }
                break;
        }
        DrawSliced(sprite, area, color, material);
        canvas.Restore();
    }

    /// <summary>Repeats the sprite in its own size.</summary>
    /// <param name="offset">Shifts the pattern, in sprites: 1 is a whole one.</param>
    public void DrawTiled(Sprite sprite, Rect area, Color color, Vector2 offset = default) =>
        DrawTiled(sprite, area, sprite.Size, offset, color, null);

    internal void DrawTiled(Sprite sprite, Rect area, Vector2 tile, Vector2 offset, Color color, Material? material)
    {
        if (tile.X <= 0 || tile.Y <= 0 || !Prepare(color * (material?.Color ?? Color.White), null))
            return;
        var stored = new Vector2(sprite.Area.Width, sprite.Area.Height);
        var start = new Vector2(area.X - offset.X * tile.X, area.Y - offset.Y * tile.Y);
        if (stored == new Vector2(sprite.Texture.Width, sprite.Texture.Height))
        {
            using var shader = sprite.Texture.Image.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, SamplingFor(sprite, new Rect(0, 0, tile.X, tile.Y)),
                new SKMatrix(tile.X / stored.X, 0, start.X, 0, tile.Y / stored.Y, -start.Y, 0, 0, 1));
            paint.Shader = shader;
            canvas.DrawRect(area.FlippedY(), paint);
            paint.Shader = null;
            return;
        }

        // Out of a larger texture each tile has to be drawn by itself.
        start = new Vector2(area.X + Fraction(offset.X) * -tile.X, area.Y + Fraction(offset.Y) * -tile.Y);
        canvas.Save();
        canvas.ClipRect(area.FlippedY(), SKClipOperation.Intersect, antialias: true);
        paint.IsAntialias = false;
        for (var y = start.Y; y < area.Top; y += tile.Y)
            for (var x = start.X; x < area.Right; x += tile.X)
            {
                var place = new Rect(x, y, tile.X, tile.Y).FlippedY();
                canvas.DrawImage(sprite.Texture.Image, sprite.Area, place, SamplingFor(sprite, new Rect(0, 0, tile.X, tile.Y)), paint);
            }
        paint.IsAntialias = true;
        canvas.Restore();

        static float Fraction(float value) => value - MathF.Floor(value);
    }

    public void DrawMesh(Mesh mesh, Texture? texture, Color color)
    {
        if (mesh.Vertices is null || color.A * now.Tint.A <= 0)
            return;
        var full = color * now.Tint;
        if (texture is null && !mesh.HasColors)
        {
            canvas.DrawVertices(mesh.Vertices, SKBlendMode.Dst, PaintOf(color));
            return;
        }
        paint.Color = SKColors.White.WithAlpha(((SKColor)full).Alpha);
        paint.ColorFilter = filters.Of(full);
        using var shader = texture?.Image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear),
            SKMatrix.CreateScale(1f / texture.Width, 1f / texture.Height));
        paint.Shader = shader;
        canvas.DrawVertices(mesh.Vertices, mesh.HasColors ? SKBlendMode.Modulate : SKBlendMode.Dst, paint);
        paint.Shader = null;
    }

    private static SKMatrix Flipped(in Matrix3x2 transform) => new(
        transform.M11, -transform.M21, transform.M31,
        -transform.M12, transform.M22, -transform.M32,
        0, 0, 1);

    private void SetTransform(in Matrix3x2 transform)
    {
        now.Transform = transform;
        now.Scale = MathF.Sqrt(MathF.Abs(transform.GetDeterminant()));
    }

    /// <summary>
    /// Smooth down to half the size; below that from the nearest of smaller copies, which at exactly half gives the same. Blending two copies
    /// would take twenty times as long without a graphics card.
    /// </summary>
    private SKSamplingOptions SamplingFor(Sprite sprite, Rect area) =>
        new(SKFilterMode.Linear, now.Scale * area.Height < 0.5f * sprite.Area.Height ? SKMipmapMode.Nearest : SKMipmapMode.None);

    private bool Prepare(Color color, Material? material)
    {
        var full = color * now.Tint;
        if (material is not null)
            full *= material.Color;
        if (full.A <= 0)
            return false;
        paint.Style = SKPaintStyle.Fill;
        paint.Color = new SKColor(255, 255, 255, ((SKColor)full).Alpha);
        paint.ColorFilter = filters.Of(full);
        paint.Shader = null;
        return true;
    }

    private void DrawShaded(Sprite sprite, Rect area, Material material)
    {
        using var shader = material.Shader!.Over(sprite, area, material);
        paint.Shader = shader;
        canvas.DrawRect(area.FlippedY(), paint);
        paint.Shader = null;
    }

    private void DrawSliced(Sprite sprite, Rect area, SKPaint with, bool fillMiddle = true)
    {
        var image = sprite.Texture.Image;
        if (sprite.Border == default)
        {
            if (fillMiddle)
                canvas.DrawImage(image, sprite.Area, area.FlippedY(), SamplingFor(sprite, area), with);
            return;
        }

        var border = sprite.Border;
        // In too small an area the borders share what there is.
        var squeeze = Math.Min(1, Math.Min(area.Width / Math.Max(1, border.X + border.Z), area.Height / Math.Max(1, border.Y + border.W)));
        var stored = new Vector2(sprite.Area.Width, sprite.Area.Height) / sprite.Size;
        SKRect from = sprite.Area;
        var to = area.FlippedY();
        Span<float> fromX = [from.Left, from.Left + border.X * stored.X, from.Right - border.Z * stored.X, from.Right];
        Span<float> fromY = [from.Top, from.Top + border.Y * stored.Y, from.Bottom - border.W * stored.Y, from.Bottom];
        Span<float> toX = [to.Left, to.Left + border.X * squeeze, to.Right - border.Z * squeeze, to.Right];
        Span<float> toY = [to.Top, to.Top + border.Y * squeeze, to.Bottom - border.W * squeeze, to.Bottom];

        // Soft edges would show as seams between the nine parts.
        with.IsAntialias = false;
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                if ((fillMiddle || row != 1 || column != 1) && toX[column + 1] > toX[column] && toY[row + 1] > toY[row])
                    canvas.DrawImage(image, new SKRect(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]),
                        new SKRect(toX[column], toY[row], toX[column + 1], toY[row + 1]), new SKSamplingOptions(SKFilterMode.Linear), with);
        with.IsAntialias = true;
    }

    private void Enter(int saveCount)
    {
        stack.Push(now);
        now.SaveCount = saveCount;
        now.Mask = null;
    }

    private struct Entry
    {
        public Matrix3x2 Transform;
        public float Scale;
        public Color Tint;
        public int SaveCount;
        public Sprite? Mask;
        public Rect MaskArea;
    }
}
