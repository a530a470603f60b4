/*
 * Each method returns a new colour and leaves the one it is called on unchanged, so the result
 * must be used. Values are passed on without clamping.
 */
using System.Numerics;

namespace Quorvel.CoreUtil;

/// <summary>Copies of a colour with some channels replaced.</summary>
public static class ColorUtil
{
    public static Color R(this Color color, float r) => color with { R = r };

    public static Color G(this Color color, float g) => color with { G = g };

    public static Color B(this Color color, float b) => color with { B = b };

    public static Color A(this Color color, float a) => color with { A = a };

    /// <summary>Keeps its own alpha.</summary>
    public static Color RGB(this Color color, Color rgb) => rgb with { A = color.A };

    /// <summary>
    /// X, Y and Z become red, green and blue; alpha comes from the colour it is called on.
    /// </summary>
    public static Color RGB(this Color color, Vector3 rgb) => new(rgb.X, rgb.Y, rgb.Z, color.A);

    public static Color RGB(this Color color, float r, float g, float b) => new(r, g, b, color.A);
}
