using System.Numerics;
using System.Text.RegularExpressions;
using Fablet.Engine;
using SkiaSharp;
using Svg.Skia;

namespace Fablet.Content;

/// <summary>Draws SVG pictures once, at the size in which the game shows them.</summary>
internal static partial class PictureImporter
{
    /// <summary>Part of every cache key: raise it when pictures come out differently.</summary>
    public const string Version = "picture 3";

    // A small picture is often shown larger than it was drawn, a large one never.
    private const int SmallSide = 256;
    private const float FigureScale = 1.5f;
    private const int LossyQuality = 90;

    /// <summary>Pieces of figures lie on one common canvas: only what is visible of each is kept, with its distance from the canvas's middle.</summary>
    public static bool IsFigurePiece(string path) => (path.StartsWith("Stories/Sprites/") && path.Split('/') is [_, _, _, var figure, _] && figure.Contains('_'))
        || (path.StartsWith("UserImage/Model_") && !path.Contains("_Thumbnail/"));

    /// <summary>"1000 × 1800", as the drawing says. Null when it doesn't, or not in pixels.</summary>
    public static string? CanvasOf(SourceFile drawing) => Canvas().Match(drawing.Text) is { Success: true } canvas ? canvas.Result("$1 × $2") : null;

    /// <exception cref="FormatException">It is no picture.</exception>
    public static StoredPicture Import(SourceFile source, out Vector2 offset)
    {
        var isFigure = IsFigurePiece(source.LogicalPath);
        using var whole = Draw(source.Text, isFigure ? FigureScale : null, out var scale);
        using var pixels = whole.PeekPixels();

        var area = isFigure ? VisibleArea(pixels) : whole.Info.Rect;
        offset = new Vector2(area.MidX - whole.Width / 2f, whole.Height / 2f - area.MidY) / scale;
        using var part = pixels.ExtractSubset(area)!;
        return new StoredPicture(area.Width, area.Height, new Vector2(area.Width, area.Height) / scale, new Vector2(0.5f), default, [.. Compress(part)]);
    }

    /// <param name="scale">Null: what suits the picture's size.</param>
    private static SKImage Draw(string svg, float? scale, out float usedScale)
    {
        if (string.IsNullOrWhiteSpace(svg))
            throw new FormatException("this file is empty");
        using var drawing = new SKSvg();
        if (drawing.FromSvg(svg) is not { CullRect: { Width: > 0, Height: > 0 } frame })
            throw new FormatException("this is no picture with a size");
        FilterAreas.Narrow(drawing.Model!);
        usedScale = scale ?? (Math.Max(frame.Width, frame.Height) <= SmallSide ? 2 : 1);
        using var surface = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(frame.Width * usedScale), (int)MathF.Ceiling(frame.Height * usedScale)));
        surface.Canvas.Scale(usedScale);
        surface.Canvas.Translate(-frame.Left, -frame.Top);
        surface.Canvas.DrawPicture(drawing.RebuildFromModel());
        return surface.Snapshot();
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

    [GeneratedRegex(@"<svg\b(?=[^>]*\swidth=[""'](\d+)(?:px)?[""'])(?=[^>]*\sheight=[""'](\d+)(?:px)?[""'])")]
    private static partial Regex Canvas();
}
