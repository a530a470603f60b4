using Quorvel;

/// <summary>Which adverts this player can be offered.</summary>
public static class MonetizationUtility
{
    /// <summary>What the advert service offers. Empty until there is one.</summary>
    static MonetizationUtility() => SimpleSingletons.Add(Placements.Clear);

    public static HashSet<EPlacement> Placements { get; } = [];

    /// <summary>Shows an advert and tells whether it was seen to its end. Null while no service is connected.</summary>
    public static Func<EPlacement, bool>? PlayAdvert { get; set; }

    /// <summary>An advert is there to be shown.</summary>
    public static bool IsReadyForPlacement(EPlacement placement) => Placements.Contains(placement);

    public static bool CheckAdsLevelAvaliable(EPlacement placement) => Placements.Contains(placement);
}
