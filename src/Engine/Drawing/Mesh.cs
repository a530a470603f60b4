using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>Triangles of one's own shape, with the places of the texture that they show.</summary>
public sealed class Mesh : EngineObject
{
    private SKVertices? vertices;

    /// <param name="points">y up.</param>
    /// <param name="texturePoints">0…1 from the bottom left, one for each point; null for plain colour.</param>
    /// <param name="colors">One for each point, null for white.</param>
    /// <param name="triangles">Three point numbers each; null: the points as they come.</param>
    public Mesh(ReadOnlySpan<Vector2> points, ReadOnlySpan<Vector2> texturePoints = default, ReadOnlySpan<Color> colors = default, ushort[]? triangles = null)
    {
        if ((texturePoints.Length != 0 && texturePoints.Length != points.Length) || (colors.Length != 0 && colors.Length != points.Length))
            throw new ArgumentException($"A mesh of {points.Length} points needs as many texture points and colours, or none.");
        if (triangles is not null && Array.Exists(triangles, Number(points.Length)))
            throw new ArgumentException($"A triangle names a point beyond the {points.Length} that the mesh has.");

        var places = new SKPoint[points.Length];
        var spots = texturePoints.Length == 0 ? null : new SKPoint[points.Length];
        var tints = colors.Length == 0 ? null : new SKColor[points.Length];
        var (min, max) = points.Length == 0 ? default : (points[0], points[0]);
        for (var i = 0; i < points.Length; i++)
        {
            places[i] = new SKPoint(points[i].X, -points[i].Y);
            (min, max) = (Vector2.Min(min, points[i]), Vector2.Max(max, points[i]));
            if (spots is not null)
                spots[i] = new SKPoint(texturePoints[i].X, 1 - texturePoints[i].Y);
            if (tints is not null)
                tints[i] = colors[i];
        }
        Bounds = Rect.FromCorners(min, max);
        HasColors = tints is not null;
        if (points.Length >= 3)
            vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, places, spots, tints, triangles);

        static Predicate<ushort> Number(int count) => number => number >= count;
    }

    public Rect Bounds { get; }

    internal bool HasColors { get; }

    internal SKVertices? Vertices => vertices;

    /// <summary>An upright rectangle around the origin that shows the whole texture.</summary>
    public static Mesh Plane(float width, float height) => new(
        [new(-width / 2, -height / 2), new(width / 2, -height / 2), new(width / 2, height / 2), new(-width / 2, height / 2)],
        [new(0, 0), new(1, 0), new(1, 1), new(0, 1)],
        triangles: [0, 1, 2, 0, 2, 3]);
}
