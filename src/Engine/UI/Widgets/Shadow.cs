using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A soft shade under a shape, "16 20 #1B1A3380": down, blur, colour. With 0 down and a warm colour it is a glow.</summary>
public readonly record struct Shadow(float Down, float Blur, Color Color)
{
    private static readonly ConcurrentDictionary<float, SKMaskFilter> Blurs = new();

    /// <summary>How far it shows around the shape.</summary>
    internal float Reach => Color.A > 0 && Blur > 0 ? Blur * 3 + MathF.Abs(Down) : 0;

    public static Shadow Parse(string text) =>
        TryParse(text, out var shadow) ? shadow : throw new FormatException($"\"{text}\" is no shadow such as 8 9 #1B1A3360.");

    public static bool TryParse([NotNullWhen(true)] string? text, out Shadow shadow)
    {
        shadow = default;
        var parts = text?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [];
        if (parts.Length != 3 || !float.TryParse(parts[0], CultureInfo.InvariantCulture, out var down)
            || !float.TryParse(parts[1], CultureInfo.InvariantCulture, out var blur) || !Color.TryParse(parts[2], out var color))
            return false;
        shadow = new Shadow(down, blur, color);
        return true;
    }

    internal void Draw(Painter painter, Rect area, Corners corners, float alpha)
    {
        if (Color.A <= 0 || Blur <= 0 || Screen.QualityLevel < 1)
            return;
        var paint = painter.PaintOf(Color.WithAlpha(Color.A * alpha));
        paint.MaskFilter = Blurs.GetOrAdd(Blur, static blur => SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur));
        corners.Draw(painter.Canvas, (area with { Y = area.Y - Down }).FlippedY(), paint);
        paint.MaskFilter = null;
    }
}
