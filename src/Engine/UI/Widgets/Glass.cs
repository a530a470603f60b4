using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Frosted glass: its material's texture "_BlurTexture" is a blurred copy of the screen, and it shows the part that lies behind it.</summary>
public sealed class Glass : Graphic
{
    internal override void Paint(Painter painter)
    {
        if (Material?.GetTexture("_BlurTexture") is not { } copy || !copy.Alive())
            return;
        var place = Box.Area.Transform(painter.Transform);
        var (x, y) = ((float)copy.Width / Screen.Width, (float)copy.Height / Screen.Height);
        var part = new SKRect(place.X * x, copy.Height - place.Top * y, place.Right * x, copy.Height - place.Y * y);
        painter.Canvas.DrawImage(copy.Image, part, Box.Area.FlippedY(), new SKSamplingOptions(SKFilterMode.Linear), painter.PaintOf(Tint));
    }
}
