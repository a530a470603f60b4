/*
 * Each method returns a new vector, so calls can be chained and the result must be used: (1, 5,
 * 3).Y(0).oX(2) gives (3, 0, 3).
 */
using System.Numerics;

namespace Quorvel.CoreUtil;

/// <summary>Copies of a vector with some parts replaced, or moved by an offset (o…).</summary>
public static class VectorUtil
{
    public static Vector3 X(this Vector3 vec, float x) => vec with { X = x };

    public static Vector3 Y(this Vector3 vec, float y) => vec with { Y = y };

    public static Vector3 Z(this Vector3 vec, float z) => vec with { Z = z };

    public static Vector3 XY(this Vector3 vec, Vector2 xy) => new(xy, vec.Z);

    public static Vector3 XY(this Vector3 vec, float x, float y) => new(x, y, vec.Z);

    public static Vector3 oX(this Vector3 vec, float ox) => vec with { X = vec.X + ox };

    public static Vector3 oY(this Vector3 vec, float oy) => vec with { Y = vec.Y + oy };

    public static Vector3 oZ(this Vector3 vec, float oz) => vec with { Z = vec.Z + oz };

    /// <summary>
    /// The offset is widened with a Z of 0, which leaves the depth where it was.
    /// </summary>
    public static Vector3 oXY(this Vector3 vec, Vector2 oxy) => vec + new Vector3(oxy, 0);

    public static Vector3 oXY(this Vector3 vec, float ox, float oy) => vec + new Vector3(ox, oy, 0);
}
