using System.Globalization;
using System.Numerics;
using Fablet.Engine;
using SkiaSharp;
using Svg.Skia;

namespace Fablet.Content;

/// <summary>Draws SVG pictures once, at the size in which the game shows them.</summary>
internal static class PictureImporter
{
    /// <summary>Part of every cache key: raise it when pictures come out differently.</summary>
    public const string Version = "picture 2";

    // A small picture is often shown larger than it was drawn, a large one never.
    private const int SmallSide = 256;
    private const float FigureScale = 1.5f;
    private const int LossyQuality = 90;
    private const string CanvasFilter = "x=\"0\" y=\"0\" width=\"1000\" height=\"1800\"";

    /// <summary>Pieces of figures lie on one common canvas: only what is visible of each is kept, with its distance from the canvas's middle.</summary>
    public static bool IsFigurePiece(string path) => (path.StartsWith("Stories/Sprites/") && path.Split('/') is [_, _, _, var figure, _] && figure.Contains('_'))
        || (path.StartsWith("UserImage/Model_") && !path.Contains("_Thumbnail/"));

    /// <exception cref="FormatException">It is no picture.</exception>
    public static StoredPicture Import(SourceFile source, out Vector2 offset)
    {
        var isFigure = IsFigurePiece(source.LogicalPath);
        using var whole = Draw(isFigure ? WithSmallFilters(source.Text) : source.Text, isFigure ? FigureScale : null, out var scale);
        using var pixels = whole.PeekPixels();

        var area = isFigure ? VisibleArea(pixels) : whole.Info.Rect;
        offset = new Vector2(area.MidX - whole.Width / 2f, whole.Height / 2f - area.MidY) / scale;
        using var part = pixels.ExtractSubset(area)!;
        return new StoredPicture(area.Width, area.Height, new Vector2(area.Width, area.Height) / scale, new Vector2(0.5f), default, [.. Compress(part)]);
    }

    /// <param name="scale">Null: what suits the picture's size.</param>
    private static SKImage Draw(string svg, float? scale, out float usedScale)
    {
        using var drawing = new SKSvg();
        if (drawing.FromSvg(svg) is not { CullRect: { Width: > 0, Height: > 0 } frame } picture)
            throw new FormatException("this is no picture with a size");
        usedScale = scale ?? (Math.Max(frame.Width, frame.Height) <= SmallSide ? 2 : 1);
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(frame.Width * usedScale), (int)MathF.Ceiling(frame.Height * usedScale)));
        surface.Canvas.Scale(usedScale);
        surface.Canvas.Translate(-frame.Left, -frame.Top);
        surface.Canvas.DrawPicture(picture);
        return surface.Snapshot();
    }

    /// <summary>
    /// A piece's filters cover the figure's whole canvas, and each of the many shapes that use one would be drawn and blurred on a layer of that size.
    /// A sketch tells where the piece is.
    /// </summary>
    private static string WithSmallFilters(string svg)
    {
        const float sketchScale = 0.125f;
        const int air = 8;
        const float width = 1000, height = 1800;
        // In a group that is moved, the filters lie elsewhere than what is seen of them.
        if (!svg.Contains(CanvasFilter) || svg.Contains("translate("))
            return svg;
        using var sketch = Draw(svg, sketchScale, out _);
        using var pixels = sketch.PeekPixels();
        var area = VisibleArea(pixels);
        area.Inflate(air, air);
        // From the corner on: the drawing library puts a filter that begins elsewhere in the wrong place when the picture is scaled.
        return svg.Replace(CanvasFilter, string.Create(CultureInfo.InvariantCulture,
            $"x=\"0\" y=\"0\" width=\"{Math.Min(width, area.Right / sketchScale)}\" height=\"{Math.Min(height, area.Bottom / sketchScale)}\""));
    }

    private static IEnumerable<ReadOnlyMemory<byte>> Compress(SKPixmap pixels)
    {
        var isOpaque = IsOpaque(pixels);
        for (var top = 0; top < pixels.Height; top += StoredPicture.StripHeight)
        {
            using var strip = pixels.ExtractSubset(new SKRectI(0, top, pixels.Width, Math.Min(pixels.Height, top + StoredPicture.StripHeight)))!;
            using var encoded = strip.Encode(isOpaque
                ? new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, LossyQuality)
                : new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossless, 40))!;
            yield return encoded.ToArray();
        }
    }

    private static bool IsOpaque(SKPixmap pixels)
    {
        for (var y = 0; y < pixels.Height; y++)
            foreach (var pixel in Row(pixels, y))
                if (pixel >> 24 != 255)
                    return false;
        return true;
    }

    /// <summary>With two pixels of air, since smoothing looks a little beyond the edge.</summary>
    private static SKRectI VisibleArea(SKPixmap pixels)
    {
        const int air = 2;
        var area = new SKRectI(pixels.Width, pixels.Height, 0, 0);
        for (var y = 0; y < pixels.Height; y++)
        {
            var row = Row(pixels, y);
            var first = 0;
            while (first < row.Length && row[first] >> 24 == 0)
                first++;
            if (first == row.Length)
                continue;
            var last = row.Length - 1;
            while (row[last] >> 24 == 0)
                last--;
            area = new SKRectI(Math.Min(area.Left, first), Math.Min(area.Top, y), Math.Max(area.Right, last + 1), y + 1);
        }
        if (area.Width <= 0)
            return new SKRectI(0, 0, 1, 1);
        area.Inflate(air, air);
        area.Intersect(new SKRectI(0, 0, pixels.Width, pixels.Height));
        return area;
    }

    private static ReadOnlySpan<uint> Row(SKPixmap pixels, int y) =>
        System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan().Slice(y * pixels.RowBytes, pixels.Width * 4));
}
