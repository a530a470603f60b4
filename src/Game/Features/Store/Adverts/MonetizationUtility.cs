using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel;

/// <summary>What shows the adverts.</summary>
public interface IMonetizationSystem
{
    void LoadRewardedVideo();

    bool IsRewardedVideoReady();

    void ShowRewardedVideo(string placementId);

    void LoadInterstitial();

    bool IsInterstitialReady();

    void ShowInterstitial(string placementId);
}

/// <summary>
/// Decides whether an advert can be shown at a place now, and shows it. Callers make a <see cref="MonetizationRewarded"/> or a
/// <see cref="MonetizationInterstitial"/>. Its object stands among the services that live as long as the program.
/// </summary>
public sealed class MonetizationUtility : Singleton<MonetizationUtility>
{
    private const string LogTag = "[MonetizationUtility]";

    private static (int User, PlacementRecord Record)? records;

    static MonetizationUtility() => SimpleSingletons.Add(static () => (MSystem, UserTier, CurrentPlacement, records) = (null, EAdsLevels.None, EPlacement.None, null));

    /// <summary>Null: the mediation of <see cref="MaxSDKWrapper"/>.</summary>
    public static IMonetizationSystem? MSystem { get; set; }

    /// <summary>Of the last player who had one.</summary>
    public static EAdsLevels UserTier { get; private set; }

    /// <summary>Of the latest advert.</summary>
    public static EPlacement CurrentPlacement { get; private set; } = EPlacement.None;

    public static PlacementConfig? config => PlacementConfig.Current;

    public static PlacementRecord record
    {
        get
        {
            var user = PlayerDataManager.Instance.UserId;
            if (records?.User != user)
                records = (user, PlacementRecord.Create($"{user}"));
            return records.Value.Record;
        }
    }

    private static IMonetizationSystem Back => MSystem ?? MaxSDKWrapper.IMe;

    /// <summary>An advert could be shown here now.</summary>
    public static bool IsReadyForPlacement(EPlacement placementId)
    {
        if (config?.GetPlacementById(placementId, out var adUnit) is not { Enabled: true } placement || !adUnit!.Enabled)
            return false;
        switch (placement.AdUnitId)
        {
            case EAdUnit.RewardedVideo:
                return IsRewardedVideoReady();
            case EAdUnit.Interstitial:
                return IsInterstitialReady();
            default:
                LogUtil.Error("{0} IsReadyForPlacement: Unsupported AdUnit {1}", LogTag, placement.AdUnitId);
                return false;
        }
    }

    /// <summary>Whether this player is for adverts at this place at all: without it there is no button for them.</summary>
    public static bool CheckAdsLevelAvaliable(EPlacement placementId)
    {
        if (config?.GetPlacementById(placementId, out _) is not { } placement)
            return false;
        if (PlayerDataManager.Instance.UserTier is { } tier)
            UserTier = (EAdsLevels)tier;
        return UserTier == EAdsLevels.None ? placement.AdsLevel == EAdsLevels.All : (UserTier & placement.AdsLevel) == UserTier;
    }

    public static bool IsRewardedVideoReady() => Back.IsRewardedVideoReady();

    public static bool IsInterstitialReady() => Back.IsInterstitialReady();

    public static void TryShowRewardedVideo(EPlacement placementId)
    {
        if (IsRewardedVideoReady() && CheckAdsLevelAvaliable(placementId))
            ShowRewardedVideo(placementId);
        else
            TamberEventManager.Raise(new GRewardedVideoFailedEvent());
    }

    /// <summary>Nobody asked for this advert: it isn't for players who have switched adverts off.</summary>
    public static void TryShowInterstitial(EPlacement placementId)
    {
        if (UserDataManager.Instance.IsAdOn && IsInterstitialReady() && CheckAdsLevelAvaliable(placementId))
            ShowInterstitial(placementId);
        else
            TamberEventManager.Raise(new GInterstitialFailedEvent());
    }

    /// <summary>Without looking whether there is one.</summary>
    public static void ShowRewardedVideo(EPlacement placementId)
    {
        Begin(placementId);
        Back.ShowRewardedVideo(placementId.ToString());
    }

    /// <summary>Without looking whether there is one.</summary>
    public static void ShowInterstitial(EPlacement placementId)
    {
        Begin(placementId);
        Back.ShowInterstitial(placementId.ToString());
    }

    /// <summary>Notes that an advert was shown here now, for those places that have limits.</summary>
    public static void RecordForPlacement(EPlacement placementId)
    {
        if (config?.GetPlacementById(placementId, out var adUnit) is not { } placement)
            return;
        var (point, count) = Read(placement, adUnit!);
        var isToday = IsInSameDay(point, DateTime.UtcNow, out var beforeToday, out _);
        var now = TimeUtil.GetSecondsFromEpoch(DateTime.UtcNow);
        count = isToday ? count + 1 : beforeToday ? 1 : count;
        if (adUnit!.CD != 0)
            record.SetTimePoint(adUnit.Id, now);
        else
            record.SetTimePoint(placementId, now);
        if (adUnit.DailyLimit != 0)
            record.SetCount(adUnit.Id, count);
        else
            record.SetCount(placementId, count);
        record.Save();
    }

    /// <summary>The last one is too recent, or the day has had enough. A new day frees both.</summary>
    public static bool IsInCDOrLimited(PlacementConfig.Placement placement, AdUnit adUnit)
    {
        var (point, count) = Read(placement, adUnit);
        if (!IsInSameDay(point, DateTime.UtcNow, out var beforeToday, out var seconds))
            return !beforeToday;
        var limit = adUnit.DailyLimit != 0 ? adUnit.DailyLimit : placement.DailyLimit;
        return seconds <= (adUnit.CD != 0 ? adUnit.CD : placement.CD) || (limit != 0 && count >= limit);
    }

    /// <param name="prevPoint">Unix seconds.</param>
    public static bool IsInSameDay(long prevPoint, DateTime now, out bool beforeToday, out double secondsDiff)
    {
        var (before, today) = (TimeUtil.DateTimeFromEpochWithSeconds(prevPoint), now.ToUniversalTime());
        beforeToday = before.Date < today.Date;
        secondsDiff = (today - before).TotalSeconds;
        return before.Date == today.Date;
    }

    private static void Begin(EPlacement placementId)
    {
        CurrentPlacement = placementId;
        AnalyticsUtility.AdPlay(placementId.ToString());
    }

    /// <summary>When the last advert was, and how many the day has had: the unit's own, where it has a rule for that.</summary>
    private static (long Point, int Count) Read(PlacementConfig.Placement placement, AdUnit adUnit)
    {
        record.GetTimePointAndCount(adUnit.Id, out var unitPoint, out var unitCount);
        record.GetTimePointAndCount(placement.Id, out var point, out var count);
        return (adUnit.CD != 0 ? unitPoint : point, adUnit.DailyLimit != 0 ? unitCount : count);
    }
}
