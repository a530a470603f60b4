using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Roundness of a shape, "44" or "56 56 0 0" clockwise from the top left. More than half the height makes a pill.</summary>
public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public static implicit operator Corners(float radius) => new(radius, radius, radius, radius);

    public bool IsEven => TopLeft == TopRight && TopLeft == BottomRight && TopLeft == BottomLeft;

    public float Largest => Math.Max(Math.Max(TopLeft, TopRight), Math.Max(BottomRight, BottomLeft));

    public static Corners Parse(string text) =>
        TryParse(text, out var corners) ? corners : throw new FormatException($"\"{text}\" is no roundness such as 44 or 56 56 0 0.");

    public static bool TryParse([NotNullWhen(true)] string? text, out Corners corners)
    {
        corners = default;
        var parts = text?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [];
        Span<float> radii = stackalloc float[4];
        if (parts.Length is not (1 or 4))
            return false;
        for (var i = 0; i < parts.Length; i++)
            if (!float.TryParse(parts[i], CultureInfo.InvariantCulture, out radii[i]))
                return false;
        corners = parts.Length == 1 ? radii[0] : new Corners(radii[0], radii[1], radii[2], radii[3]);
        return true;
    }

    /// <summary>For a shape within: its corners run along with these.</summary>
    internal Corners Inset(float by) => new(
        Math.Max(0, TopLeft - by), Math.Max(0, TopRight - by), Math.Max(0, BottomRight - by), Math.Max(0, BottomLeft - by));

    internal void Draw(SKCanvas canvas, SKRect area, SKPaint paint)
    {
        if (IsEven)
        {
            var radius = Math.Min(TopLeft, Math.Min(area.Width, area.Height) / 2);
            if (radius <= 0)
                canvas.DrawRect(area, paint);
            else
                canvas.DrawRoundRect(area, radius, radius, paint);
            return;
        }
        using var shape = Shape(area);
        canvas.DrawRoundRect(shape, paint);
    }

    internal void Clip(SKCanvas canvas, SKRect area)
    {
        using var shape = Shape(area);
        canvas.ClipRoundRect(shape, SKClipOperation.Intersect, antialias: true);
    }

    private SKRoundRect Shape(SKRect area)
    {
        var shape = new SKRoundRect();
        shape.SetRectRadii(area, [new(TopLeft, TopLeft), new(TopRight, TopRight), new(BottomRight, BottomRight), new(BottomLeft, BottomLeft)]);
        return shape;
    }
}
