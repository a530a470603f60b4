using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A picture that stands in a text like a letter.</summary>
/// <param name="Width">In text sizes: 1 is as wide as the text is high.</param>
/// <param name="Draw">Fills the area; the colour is a tint that white leaves unchanged.</param>
public sealed record InlinePicture(float Width, float Height, Action<SKCanvas, SKRect, Color> Draw)
{
    private static readonly InlinePicture Missing = new(1, 1, DrawBox);

    /// <summary>Answers the picture of a sprite tag, null if there is none: then an empty box stands there.</summary>
    public static Func<string, InlinePicture?> Find { get; set; } = static _ => null;

    internal static InlinePicture Of(string name) => Find(name) ?? Missing;

    private static void DrawBox(SKCanvas canvas, SKRect area, Color tint)
    {
        using var line = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = area.Height / 16, Color = new Color(0.5f, 0.5f, 0.5f) * tint };
        area.Inflate(area.Height / -8, area.Height / -8);
        canvas.DrawRoundRect(area, area.Height / 8, area.Height / 8, line);
    }
}
