using System.Numerics;

/// <summary>A Bézier curve of any degree.</summary>
public static class BezierUtility
{
    /// <param name="t">0…1 from the first point to the last.</param>
    public static Vector3 GetPoint(float t, Vector3[] points)
    {
        if (points.Length == 0)
            return Vector3.Zero;
        t = Math.Clamp(t, 0, 1);
        var between = (Vector3[])points.Clone();
        for (var left = points.Length - 1; left > 0; left--)
            for (var i = 0; i < left; i++)
                between[i] = Vector3.Lerp(between[i], between[i + 1], t);
        return between[0];
    }

    /// <summary>How many ways there are to choose i out of n. Exact up to an n of 12.</summary>
    public static int BinomialCoefficient(int i, int n) => Factoral(n) / (Factoral(i) * Factoral(n - i));

    /// <summary>1 for everything below 2.</summary>
    public static int Factoral(int i) => i < 2 ? 1 : i * Factoral(i - 1);
}

public static class CurveUtility
{
    /// <summary>Evenly spaced in the curve's own parameter. An array that is long enough is used again.</summary>
    public static Vector3[] GetBezierPoints(Vector3[] processPoints, int pointCount, Vector3[]? resultPoints = null)
    {
        if (resultPoints is null || resultPoints.Length < pointCount)
            resultPoints = new Vector3[pointCount];
        for (var i = 0; i < pointCount; i++)
            resultPoints[i] = BezierUtility.GetPoint(pointCount == 1 ? 0 : i / (float)(pointCount - 1), processPoints);
        return resultPoints;
    }
}
