/// <summary>A source of chance that can be saved and restored, so that a game can go on with the same luck.</summary>
public interface IRandomGenerator
{
    void InitState(uint seed, uint lastValue);

    uint NextUInt();

    /// <summary>Below the limit; any value for a limit of 0.</summary>
    uint NextUInt(uint maxValue);

    /// <summary>Never negative.</summary>
    int NextInt();

    double NextDouble();

    /// <summary>0 to 1; both can come.</summary>
    float NextFloat();

    float NextFloat(float min, float max);

    void Dump();
}

/// <summary>Told every new state of a generator.</summary>
public delegate void SaveSeedDelegate(uint seed);

/// <summary>A linear congruential generator. Not for several threads.</summary>
/// <param name="saveSeed">For an owner who keeps the state.</param>
public sealed class LCG(SaveSeedDelegate? saveSeed = null) : IRandomGenerator
{
    private const uint Multiplier = 1103515245;
    private const uint Increment = 12345;
    private const uint Modulus = 4294967295;

    private int count;

    /// <summary>Kept for the report only.</summary>
    public uint Seed { get; private set; }

    /// <summary>The whole state.</summary>
    public uint LastValue { get; private set; }

    public void InitState(uint seed, uint lastValue)
    {
        Seed = seed;
        LastValue = lastValue;
    }

    public uint NextUInt()
    {
        count++;
        LastValue = unchecked(Multiplier * LastValue + Increment) % Modulus;
        TrySaveSeed(LastValue);
        return LastValue;
    }

    /// <summary>Tells the owner, if there is one to be told.</summary>
    public void TrySaveSeed(uint seed) => saveSeed?.Invoke(seed);

    public uint NextUInt(uint maxValue) => maxValue == 0 ? NextUInt() : NextUInt() % maxValue;

    public int NextInt() => (int)(NextUInt() % int.MaxValue);

    public double NextDouble() => NextUInt() / 4294967295.0;

    public float NextFloat() => NextUInt() * (1 / 4294967296f);

    public float NextFloat(float min, float max) => (max - min) * NextFloat() + min;

    public void Dump() => Quorvel.LogUtil.Warning($"seed{Seed}, last{LastValue}, count {count}");
}
