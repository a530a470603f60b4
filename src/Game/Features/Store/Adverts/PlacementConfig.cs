namespace Quorvel;

/// <summary>Where in the game an advert is shown. Its name is passed on and reported.</summary>
public enum EPlacement : byte
{
    DefaultLobby = 1,
    DefaultChapter,
    VIPDoubleLobby,
    VIPDoubleChapter,
    VIPDoubleRecover,
    EnterStory,
    FinishChapter,
    Discount50Choice,
    PaidToFreeChoice,
    GetKeys,
    ExchangeCoins,
    Count,
    None = 255,
}

public enum EAdUnit : byte
{
    RewardedVideo,
    Interstitial,
    Count,
}

/// <summary>A kind of advert. Where it has a limit or a cooldown of its own, that holds for all its places together.</summary>
public sealed class AdUnit
{
    [Field] public EAdUnit Id;

    /// <summary>0: none.</summary>
    [Field] public uint DailyLimit;

    /// <summary>Seconds; 0: none.</summary>
    [Field] public uint CD;

    [Field] public bool Enabled;
}

/// <summary>Which adverts are shown where, and to whom.</summary>
public sealed class PlacementConfig : EngineObject
{
    public const string Path = "Monetization/PlacementConfig";

    private const string LogTag = "[PlacementConfig]";

    private static PlacementConfig? current;

    [Field] public List<AdUnit> AdUnits = [];
    [Field] public List<Placement> Placements = [];

    static PlacementConfig() => SimpleSingletons.Add(static () => current = null);

    /// <summary>Null while the content has none: then there are no adverts.</summary>
    public static PlacementConfig? Current => current.Alive() ? current
        : current = ResourcesAsset.Has<PlacementConfig>(Path) ? ResourcesAsset.Load<PlacementConfig>(Path) : null;

    /// <summary>Of two entries the later one counts. Null for a place that isn't there.</summary>
    public Placement? GetPlacementById(EPlacement placementId, out AdUnit? adUnit)
    {
        var placement = Placements.FindLast(each => each.Id == placementId);
        adUnit = placement is null ? null : AdUnits.FindLast(each => each.Id == placement.AdUnitId);
        if (placement is not null && adUnit is not null)
            return placement;
        LogUtil.Error("{0} GetPlacementById({1})! CHECK Config!!!", LogTag, placementId);
        return null;
    }

    public sealed class Placement
    {
        [Field] public EPlacement Id;

        /// <summary>The players who see adverts here.</summary>
        [Field] public EAdsLevels AdsLevel;

        [Field] public EAdUnit AdUnitId;
        [Field] public uint ProtectLevel;
        [Field] public uint DailyLimit;

        /// <summary>Seconds.</summary>
        [Field] public uint CD;

        [Field] public bool Enabled;
    }
}
