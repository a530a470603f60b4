namespace Quorvel;

/// <summary>The generator that the whole game shares. Without <see cref="InitState"/> each run draws the same.</summary>
public static class VuzozRandom
{
    private static readonly IRandomGenerator Generator = new LCG();

    public static void InitState(uint seed, uint lastValue) => Generator.InitState(seed, lastValue);

    /// <summary>The upper end does not come.</summary>
    public static int Range(int min, int max) => RandomUtility.RollInt(Generator, min, max);

    public static float Range(float min, float max) => Generator.NextFloat(min, max);

    public static void Dump() => Generator.Dump();
}
