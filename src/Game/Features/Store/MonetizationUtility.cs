/// <summary>Which adverts this player can be offered.</summary>
public static class MonetizationUtility
{
    /// <summary>What the advert service offers. Empty until there is one.</summary>
    public static HashSet<EPlacement> Placements { get; } = [];

    public static bool CheckAdsLevelAvaliable(EPlacement placement) => Placements.Contains(placement);
}
