public static class MathUtility
{
    public const float FLOAT_DEVIATION = 0.001f;

    private const int StepsPerSecond = 60;

    public static float Add(float t1, float t2) => t1 + t2;

    public static int Add(int t1, int t2) => t1 + t2;

    public static float Subtract(float t1, float t2) => t1 - t2;

    public static int Subtract(int t1, int t2) => t1 - t2;

    public static float Multiply(float t1, float t2) => t1 * t2;

    public static int Multiply(int t1, int t2) => t1 * t2;

    /// <summary>Wraps round from the start on; below the start it counts backwards from there.</summary>
    public static int Repeat(int value, int start, int length) => length == 0 ? value : start + (value - start) % length;

    /// <summary>-1, 0 or 1; unlike the library's it takes no offence at what is no number.</summary>
    public static int Sign(float value) => value > float.Epsilon ? 1 : value < -float.Epsilon ? -1 : 0;

    /// <summary>The area under the whole curve; 0 without keys.</summary>
    public static float GetArea(Curve curve) =>
        curve.Keys.Count == 0 || curve.Length <= 0 ? 0 : Integrate(curve, 0, curve.Length, StepsPerSecond * (int)MathF.Ceiling(curve.Length));

    /// <summary>By trapezoids.</summary>
    public static float Integrate(Curve curve, float low, float high, int steps)
    {
        var width = (high - low) / steps;
        var sum = (curve.Evaluate(low) + curve.Evaluate(high)) * 0.5f;
        for (var i = 1; i < steps; i++)
            sum += curve.Evaluate(width * i + low);
        return width * sum;
    }
}
