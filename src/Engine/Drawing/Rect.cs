using System.Numerics;
using SkiaSharp;

namespace Fablet.Engine;

/// <summary>An upright rectangle; x and y are its lower left corner, y up.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;

    public float Top => Y + Height;

    public Vector2 Min => new(X, Y);

    public Vector2 Max => new(Right, Top);

    public Vector2 Size => new(Width, Height);

    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public static Rect FromCorners(Vector2 min, Vector2 max) => new(min.X, min.Y, max.X - min.X, max.Y - min.Y);

    public bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    public bool Overlaps(Rect other) => X < other.Right && other.X < Right && Y < other.Top && other.Y < Top;

    /// <summary>The smallest one around both; an empty one counts for nothing.</summary>
    public Rect Union(Rect other) =>
        other.Width <= 0 || other.Height <= 0 ? this
        : Width <= 0 || Height <= 0 ? other
        : FromCorners(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>The upright rectangle around this one after the transformation.</summary>
    public Rect Transform(in Matrix3x2 matrix)
    {
        var center = Vector2.Transform(Center, matrix);
        var half = new Vector2(
            (MathF.Abs(matrix.M11) * Width + MathF.Abs(matrix.M21) * Height) / 2,
            (MathF.Abs(matrix.M12) * Width + MathF.Abs(matrix.M22) * Height) / 2);
        return FromCorners(center - half, center + half);
    }

    /// <summary>The same area where y points down, as a painter's canvas wants it.</summary>
    public SKRect FlippedY() => new(X, -Top, Right, -Y);
}
