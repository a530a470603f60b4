using System.Numerics;

namespace Fablet.Engine;

/// <summary>A line through all its points without corners, measured so that equal parts are equally long.</summary>
public sealed class SmoothPath
{
    private const int Resolution = 10;
    private readonly List<Vector3> points = [];
    private readonly float[] lengths;

    /// <summary>Points that repeat the one before are left out.</summary>
    public SmoothPath(ReadOnlySpan<Vector3> through)
    {
        foreach (var point in through)
            if (points.Count == 0 || Vector3.DistanceSquared(points[^1], point) > 1e-10f)
                points.Add(point);
        if (points.Count == 0)
            points.Add(default);

        lengths = new float[(points.Count - 1) * Resolution + 1];
        var last = points[0];
        for (var i = 1; i < lengths.Length; i++)
        {
            var next = Between((i - 1) / Resolution, ((i - 1) % Resolution + 1) / (float)Resolution);
            lengths[i] = lengths[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    public float Length => lengths[^1];

    /// <param name="part">0…1 of the length.</param>
    public Vector3 At(float part)
    {
        if (part <= 0 || points.Count == 1)
            return points[0];
        if (part >= 1)
            return points[^1];
        var distance = part * Length;
        var index = Array.BinarySearch(lengths, distance);
        index = Math.Clamp(index < 0 ? ~index - 1 : index, 0, lengths.Length - 2);
        var inStep = (distance - lengths[index]) / (lengths[index + 1] - lengths[index]);
        return Between(index / Resolution, (index % Resolution + inStep) / Resolution);
    }

    private Vector3 Between(int segment, float x)
    {
        // Catmull-Rom; past the ends the line goes on as it came.
        var (b, c) = (points[segment], points[segment + 1]);
        var a = segment > 0 ? points[segment - 1] : b * 2 - c;
        var d = segment + 2 < points.Count ? points[segment + 2] : c * 2 - b;
        return 0.5f * (2 * b + (c - a) * x + (2 * a - 5 * b + 4 * c - d) * x * x + (3 * b - a - 3 * c + d) * x * x * x);
    }
}
