/*
 * Describes one season by its id, time span, bonus plan and open status.
 */
namespace Server.Models.Data;

/// <summary>A season of the reading licence.</summary>
[WireRecord]
public sealed class ReadingLicenseModel
{
    public int Id;

    /// <summary>Unix milliseconds.</summary>
    public long StartTime;

    /// <summary>Unix milliseconds.</summary>
    public long EndTime;

    public int BonusPlan;
    public OpenStatus OpenStatus;
    /// <summary>
    /// Null = no condition. Version and comparison form a pair, so neither can be set without the
    /// other.
    /// </summary>
    [OffWire] public (Version Version, LicenseVersionComparison Comparison)? VersionCondition;
}

public enum OpenStatus : byte
{
    Limited,
    Open,
}

public enum LicenseVersionComparison : byte
{
    Equal,
    GreaterEqual,
    LessEqual,
}
