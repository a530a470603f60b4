namespace Fablet.Engine;

/// <summary>The two clocks: game time, which can be scaled and stopped, and real time. Seconds.</summary>
public static class Time
{
    private const float LongestFrame = 0.1f;
    private static float scale = 1;

    static Time() => GameLoop.OnReset(Reset);

    /// <summary>Game time since the last frame. A long frame counts 0.1 s at most, so that nothing jumps after a load.</summary>
    public static float Delta { get; private set; }

    public static float RealDelta { get; private set; }

    public static double Now { get; private set; }

    /// <summary>Real seconds since the start, as of this frame.</summary>
    public static double RealNow { get; private set; }

    public static int FrameCount { get; private set; }

    /// <summary>0 (everything that plays in game time stands still) to 8.</summary>
    public static float Scale
    {
        get => scale;
        set => scale = Math.Clamp(value, 0, 8);
    }

    /// <summary>Nothing plays while the program is minimised, but real time goes on.</summary>
    internal static void Pass(float elapsed)
    {
        RealDelta = Delta = 0;
        RealNow += elapsed;
        FrameCount++;
    }

    internal static void Advance(float elapsed)
    {
        RealDelta = elapsed;
        RealNow += elapsed;
        Delta = Math.Min(elapsed, LongestFrame) * scale;
        Now += Delta;
        FrameCount++;
    }

    private static void Reset()
    {
        Delta = RealDelta = 0;
        Now = RealNow = 0;
        FrameCount = 0;
        scale = 1;
    }
}
