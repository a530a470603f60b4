namespace Server.Models.Data;

/// <summary>
/// The player's progress in one season of the reading licence. The claim flow keeps in each reward field the highest
/// level claimed; the operations here take the same field as a set of bits. A field can serve only one of the two.
/// </summary>
[WireRecord]
public sealed class ReadingLicenseEvent : IRoundRecord
{
    /// <summary>Of the season; 0 = none yet.</summary>
    public int Id;

    public int Level;

    /// <summary>Gathered and not yet spent on levels.</summary>
    public int Exp;

    /// <summary>The advanced licence has been bought.</summary>
    public bool IsAdvanced;

    public ulong FreeLicenseRewards;
    public ulong AdvancedLicenseRewards;

    string? IRoundRecord.Round => Id == 0 ? null : $"{Id}";

    /// <param name="level">1 to 64; any other has no reward.</param>
    public static bool IsRewarded(int level, ref readonly ulong rewards) => (rewards & BitOf(level)) != 0;

    /// <returns>False when the level has no reward or had it already.</returns>
    public static bool SetRewarded(int level, ref ulong rewards)
    {
        var bit = BitOf(level);
        if (bit == 0 || (rewards & bit) != 0)
            return false;
        rewards |= bit;
        return true;
    }

    public bool IsFreeRewarded(int level) => IsRewarded(level, ref FreeLicenseRewards);

    public bool IsAdvancedRewarded(int level) => IsRewarded(level, ref AdvancedLicenseRewards);

    public bool SetFreeRewarded(int level) => SetRewarded(level, ref FreeLicenseRewards);

    public bool SetAdvancedRewarded(int level) => SetRewarded(level, ref AdvancedLicenseRewards);

    private static ulong BitOf(int level) => level is >= 1 and <= 64 ? 1UL << (level - 1) : 0;
}
