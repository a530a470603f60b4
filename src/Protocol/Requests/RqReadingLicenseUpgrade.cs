namespace Server.Models.Request;

/// <summary>Buys levels of the reading licence.</summary>
[WireRecord]
public sealed class RqReadingLicenseUpgrade : RequestModelBase
{
    /// <summary>The running season.</summary>
    public int Id;

    public int CurrentLevel;
    public int TargetLevel;
    public int MaxLevel;

    /// <summary>Diamonds per level.</summary>
    public int DiamondCostUnit;
}
