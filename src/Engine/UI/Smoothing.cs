namespace Fablet.Engine;

/// <summary>Movement towards a target that may itself move.</summary>
public static class Smoothing
{
    /// <summary>A critically damped spring: quick, and it never goes past the target.</summary>
    /// <param name="speed">Kept by the caller from call to call.</param>
    /// <param name="time">About how long the way takes.</param>
    public static float Damp(float from, float to, ref float speed, float time, float seconds)
    {
        var stiffness = 2 / Math.Max(0.0001f, time);
        var decay = MathF.Exp(-stiffness * seconds);
        var way = from - to;
        var push = (speed + stiffness * way) * seconds;
        var result = to + (way + push) * decay;
        speed = (speed - stiffness * push) * decay;
        if (way == 0 || MathF.Sign(result - to) == MathF.Sign(way))
            return result;
        speed = 0;
        return to;
    }
}
