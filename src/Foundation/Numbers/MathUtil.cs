using System.Globalization;
using System.Numerics;

public static class MathUtil
{
    public static T Min<T>(T t1, T t2) where T : IComparable<T> => t1.CompareTo(t2) < 0 ? t1 : t2;

    public static T Max<T>(T t1, T t2) where T : IComparable<T> => t1.CompareTo(t2) <= 0 ? t2 : t1;

    /// <summary>The bounds may come in either order.</summary>
    public static T Clamp<T>(T t1, T t2, T t3) where T : IComparable<T> => Min(Max(t2, t3), Max(t1, Min(t2, t3)));

    /// <summary>Wraps round within the bounds, both included.</summary>
    public static int Round(int a, int min, int max)
    {
        var low = Math.Min(min, max);
        var length = Math.Max(min, max) - low + 1;
        return low + ((a - low) % length + length) % length;
    }

    public static int BitCount(int i) => BitOperations.PopCount((uint)i);

    /// <summary>Characters of the decimal form, with the minus sign.</summary>
    public static int Digits_IfChain(long n) => n.ToString(CultureInfo.InvariantCulture).Length;

    /// <summary>Each vector is an interval between its two values, in either order.</summary>
    public static bool IsVectorCross(Vector2 src, Vector2 tar) =>
        Math.Max(src.X, src.Y) >= Math.Min(tar.X, tar.Y) && Math.Max(tar.X, tar.Y) >= Math.Min(src.X, src.Y);
}
