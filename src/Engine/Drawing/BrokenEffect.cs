using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Breaks the picture into shards with bright edges, which lie a little apart from where they were.</summary>
public sealed class BrokenEffect : CameraEffect
{
    /// <summary>Shards from left to right.</summary>
    private const int Across = 7;

    /// <summary>Of an edge, in widths of a shard.</summary>
    private const float EdgeWidth = 0.05f;

    private readonly List<(SKPath Outline, Vector2 Way)> shards = [];
    private SKPath edges = new();
    private SKSizeI brokenFor;
    private float scale, luminance;

    /// <summary>How far shards may lie apart, in widths of the picture.</summary>
    public float Scale
    {
        get => scale;
        set => Redraw.Change(ref scale, value);
    }

    /// <summary>How much brighter their edges are.</summary>
    public float Luminance
    {
        get => luminance;
        set => Redraw.Change(ref luminance, value);
    }

    internal override IDisposable Prepare(SKPaint paint, SKImage picture, SKRectI area)
    {
        if (brokenFor != area.Size)
            Break(area.Size);
        using var surface = Surfaces.Create(area.Width, area.Height);
        var canvas = surface.Canvas;
        // The unbroken picture shows where a shard at the rim has moved inwards.
        canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default);
        foreach (var (outline, way) in shards)
        {
            canvas.Save();
            canvas.ClipPath(outline);
            canvas.DrawImage(picture, way.X * scale * area.Width, way.Y * scale * area.Width, SKSamplingOptions.Default);
            canvas.Restore();
        }
        using var light = new SKPaint
        {
            Style = SKPaintStyle.Stroke,
            StrokeWidth = EdgeWidth * area.Width / Across,
            Color = Color.White.WithAlpha(Math.Clamp(luminance, 0, 1)),
            BlendMode = SKBlendMode.Plus,
            IsAntialias = true,
        };
        canvas.DrawPath(edges, light);
        using var broken = surface.Snapshot();
        return paint.Shader = broken.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, SKMatrix.CreateTranslation(area.Left, area.Top));
    }

    /// <summary>Each shard is what lies nearer to its own spot than to all others. They are the same every time.</summary>
    private void Break(SKSizeI size)
    {
        shards.ForEach(static shard => shard.Outline.Dispose());
        shards.Clear();
        edges.Dispose();
        using var all = new SKPathBuilder();
        brokenFor = size;
        var random = new Random(7);
        var width = (float)size.Width / Across;
        var down = (int)MathF.Ceiling(size.Height / width);
        var spots = new Vector2[Across + 4, down + 4];
        for (var x = 0; x < Across + 4; x++)
            for (var y = 0; y < down + 4; y++)
                spots[x, y] = new Vector2(x - 2 + random.NextSingle(), y - 2 + random.NextSingle()) * width;
        for (var x = 1; x < Across + 3; x++)
            for (var y = 1; y < down + 3; y++)
            {
                SKPoint[] corners = [.. Around(spots, x, y, width).Select(static corner => new SKPoint(corner.X, corner.Y))];
                using var outline = new SKPathBuilder();
                outline.AddPoly(corners, true);
                all.AddPoly(corners, true);
                shards.Add((outline.Detach(), new Vector2(random.NextSingle(), random.NextSingle()) - new Vector2(0.5f)));
            }
        edges = all.Detach();
    }

    private static List<Vector2> Around(Vector2[,] spots, int x, int y, float width)
    {
        var spot = spots[x, y];
        List<Vector2> corners =
        [
            spot + new Vector2(-2, -2) * width, spot + new Vector2(2, -2) * width,
            spot + new Vector2(2, 2) * width, spot + new Vector2(-2, 2) * width,
        ];
        for (var i = Math.Max(0, x - 2); i <= Math.Min(spots.GetLength(0) - 1, x + 2); i++)
            for (var j = Math.Max(0, y - 2); j <= Math.Min(spots.GetLength(1) - 1, y + 2); j++)
                if ((i, j) != (x, y))
                    corners = Nearer(corners, spot, spots[i, j]);
        return corners;
    }

    /// <summary>The part of the outline that lies nearer to the first spot.</summary>
    private static List<Vector2> Nearer(List<Vector2> corners, Vector2 spot, Vector2 other)
    {
        var (way, middle) = (other - spot, (spot + other) / 2);
        var kept = new List<Vector2>();
        for (var i = 0; i < corners.Count; i++)
        {
            var (from, to) = (corners[i], corners[(i + 1) % corners.Count]);
            var (before, after) = (Vector2.Dot(from - middle, way), Vector2.Dot(to - middle, way));
            if (before <= 0)
                kept.Add(from);
            if (before <= 0 != after <= 0)
                kept.Add(Vector2.Lerp(from, to, before / (before - after)));
        }
        return kept;
    }
}
