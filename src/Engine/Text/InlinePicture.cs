using SkiaSharp;

namespace Fablet.Engine;

/// <summary>A picture that stands in a text like a letter.</summary>
/// <param name="Width">In text sizes: 1 is as wide as the text is high.</param>
/// <param name="Draw">Fills the area; the colour is a tint that white leaves unchanged.</param>
public sealed record InlinePicture(float Width, float Height, Action<SKCanvas, SKRect, Color> Draw)
{
    private static readonly InlinePicture Missing = new(1, 1, DrawBox);

    /// <summary>
    /// Answers the picture of a sprite tag, null if there is none: then an empty box stands there. Asked each time that a text is
    /// measured, so it should know its pictures by heart.
    /// </summary>
    public static Func<string, InlinePicture?> Find { get; set; } = static _ => null;

    /// <param name="height">In text sizes.</param>
    public static InlinePicture From(Sprite sprite, float height = 1.2f)
    {
        var smooth = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear);
        return new InlinePicture(height * sprite.Size.X / sprite.Size.Y, height, (canvas, area, tint) =>
        {
            using var paint = new SKPaint { Color = Color.White.WithAlpha(tint.A) };
            if (tint.WithAlpha(1) != Color.White)
                paint.ColorFilter = SKColorFilter.CreateBlendMode(tint.WithAlpha(1), SKBlendMode.Modulate);
            canvas.DrawImage(sprite.Texture.Image, sprite.Area, area, smooth, paint);
        });
    }

    internal static InlinePicture Of(string name) => Find(name) ?? Missing;

    private static void DrawBox(SKCanvas canvas, SKRect area, Color tint)
    {
        using var line = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = area.Height / 16 };
        line.Color = new Color(0.5f, 0.5f, 0.5f) * tint;
        area.Inflate(area.Height / -8, area.Height / -8);
        canvas.DrawRoundRect(area, area.Height / 8, area.Height / 8, line);
    }
}
