using System.Numerics;

namespace Quorvel.UIExtensions;

/// <summary>A radar: a picture cut to a polygon with one corner for each value.</summary>
public sealed class DistributionPlotImage : MeshGraphic
{
    [Field("sprite")] private Sprite? sprite;
    [Field("dimensionCount")] private int dimensionCount = 3;

    /// <summary>Degrees, counter-clockwise from the right.</summary>
    [Field("firstDimensionAngle")] private float firstDimensionAngle = 90;

    private float[] dimensionValues = [];

    public int DimensionCount => dimensionCount;

    /// <summary>0 in the middle, 1 at the edge. Corners without a value are at the edge.</summary>
    public float[] DimensionValues
    {
        get => dimensionValues;
        set
        {
            dimensionValues = value;
            MarkMeshChanged();
        }
    }

    protected override Mesh Build(Rect area)
    {
        Texture = sprite?.Texture;
        if (sprite is null || dimensionCount < 3)
            return new Mesh([]);
        var picture = sprite.Area;
        var (size, from) = (new Vector2(sprite.Texture.Width, sprite.Texture.Height), new Vector2(picture.Left, sprite.Texture.Height - picture.Bottom));
        var (points, spots, triangles) = (new Vector2[dimensionCount + 1], new Vector2[dimensionCount + 1], new List<ushort>());
        Place(0, new Vector2(0.5f));
        for (var i = 0; i < dimensionCount; i++)
        {
            var value = i < dimensionValues.Length ? dimensionValues[i] : 1;
            var angle = firstDimensionAngle * MathF.PI / 180 + MathF.Tau / dimensionCount * i;
            Place(i + 1, new Vector2(0.5f) + 0.5f * value * new Vector2(MathF.Cos(angle), MathF.Sin(angle)));
            triangles.AddRange([0, (ushort)(i + 1), (ushort)(i == dimensionCount - 1 ? 1 : i + 2)]);
        }
        return new Mesh(points, spots, triangles: [.. triangles]);

        void Place(int index, Vector2 share)
        {
            share = Vector2.Clamp(share, Vector2.Zero, Vector2.One);
            points[index] = new Vector2(area.X, area.Y) + share * area.Size;
            spots[index] = (from + share * new Vector2(picture.Width, picture.Height)) / size;
        }
    }
}
