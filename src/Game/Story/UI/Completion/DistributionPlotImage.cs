using System.Numerics;

namespace Quorvel.UIExtensions;

/// <summary>A radar: a picture cut to a polygon with one corner for each value. Without a picture, a plain rectangle.</summary>
public sealed class DistributionPlotImage : MeshGraphic, ILayoutSource
{
    /// <summary>Over so many pixels its edges fade, or slanting ones would have steps.</summary>
    private const float EdgePixels = 2;

    [Field] public Sprite? sprite { get; set => Set(ref field, value); }

    /// <summary>Shows in place of the sprite while it is set.</summary>
    public Sprite? overrideSprite { get => field ?? sprite; set => Set(ref field, value); }

    public Sprite? activeSprite => overrideSprite;

    /// <summary>Keeps the picture's shape inside the rectangle.</summary>
    [Field] public bool preserveAspect { get; set => Set(ref field, value); }

    [Field] public int dimensionCount { get; set => Set(ref field, value); } = 3;

    /// <summary>Degrees, counter-clockwise from the right.</summary>
    [Field] public float firstDimensionAngle { get; set => Set(ref field, value); } = 90;

    /// <summary>0 in the middle, 1 at the edge. Corners without a value are at the edge.</summary>
    public float[] dimensionValues { get; set => Set(ref field, value); } = [];

    /// <summary>Radians by which a corner stands beside its place.</summary>
    public float[] dimensionAngles { get; set => Set(ref field, value); } = [];

    /// <summary>Taps meet the picture only where it is at least as opaque; 0: everywhere.</summary>
    [Field] public float alphaHitTestMinimumThreshold { get; set; }

    public void SetNativeSize()
    {
        if (activeSprite is { } picture)
            Box.Size = picture.Size;
    }

    /// <summary>In a layout it would be as large as its picture.</summary>
    public LengthWish Measure(int axis) => new(0, activeSprite is { Size: var size } ? axis == 0 ? size.X : size.Y : 0, -1);

    protected override bool Contains(Vector2 local)
    {
        if (!base.Contains(local) || alphaHitTestMinimumThreshold > 1)
            return false;
        if (alphaHitTestMinimumThreshold <= 0 || activeSprite is not { } picture)
            return true;
        var share = (local - Box.Area.Min) / Box.Area.Size;
        return picture.AlphaAt(share) >= alphaHitTestMinimumThreshold;
    }

    protected override Mesh Build(Rect area)
    {
        Texture = activeSprite?.Texture;
        if (activeSprite is not { } shown)
            return new Mesh([area.Min, new Vector2(area.Right, area.Y), area.Max, new Vector2(area.X, area.Top)], triangles: [0, 1, 2, 0, 2, 3]);
        if (dimensionCount < 1)
            return new Mesh([]);
        if (preserveAspect)
            area = Narrow(area, shown.Size);
        var picture = shown.Area;
        var (size, from) = (new Vector2(shown.Texture.Width, shown.Texture.Height), new Vector2(picture.Left, shown.Texture.Height - picture.Bottom));
        var count = 2 * dimensionCount + 1;
        var (points, spots, colors, triangles) = (new Vector2[count], new Vector2[count], new Color[count], new List<ushort>());
        var toEdge = EdgePixels / MathF.Max(MathF.Cos(MathF.PI / dimensionCount), 0.5f);
        Place(0, new Vector2(0.5f));
        for (var i = 0; i < dimensionCount; i++)
        {
            var value = i < dimensionValues.Length ? dimensionValues[i] : 1;
            var angle = firstDimensionAngle * MathF.PI / 180 + MathF.Tau / dimensionCount * i + dimensionAngles.ElementAtOrDefault(i);
            var outwards = new Vector2(MathF.Cos(angle), MathF.Sin(angle));
            Place(i + 1, new Vector2(0.5f) + 0.5f * value * outwards);
            var (corner, next, edge) = (i + 1, i == dimensionCount - 1 ? 1 : i + 2, dimensionCount);
            (points[corner + edge], spots[corner + edge], colors[corner + edge]) = (points[corner] + toEdge * outwards, spots[corner], Color.White with { A = 0 });
            triangles.AddRange(
            [
                0, (ushort)corner, (ushort)next,
                (ushort)corner, (ushort)(corner + edge), (ushort)next,
                (ushort)next, (ushort)(corner + edge), (ushort)(next + edge),
            ]);
        }
        return new Mesh(points, spots, colors, [.. triangles]);

        void Place(int index, Vector2 share)
        {
            share = Vector2.Clamp(share, Vector2.Zero, Vector2.One);
            points[index] = area.Min + share * area.Size;
            spots[index] = (from + share * new Vector2(picture.Width, picture.Height)) / size;
            colors[index] = Color.White;
        }
    }

    /// <summary>What is left over goes to the sides of the pivot.</summary>
    private Rect Narrow(Rect area, Vector2 size)
    {
        var fitting = size * MathF.Min(area.Width / size.X, area.Height / size.Y);
        var from = area.Min + (area.Size - fitting) * Box.Pivot;
        return new Rect(from.X, from.Y, fitting.X, fitting.Y);
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkMeshChanged();
    }
}
