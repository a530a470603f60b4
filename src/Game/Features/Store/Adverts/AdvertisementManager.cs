/*
 * Holds the rules for rewarded adverts: what each brings and when it may be offered. Only the
 * lobby advert has a cooldown and a daily limit, worked out from the last watch time, the day's
 * count in the player data and the advert's row. The IsShow methods without VIPDouble in their
 * names also ask whether an advert is ready. Asking about the lobby can write, because the first
 * question on a new day resets an old count.
 */
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>When the player may watch an advert for a reward, and what it brings.</summary>
public static class AdvertisementManager
{
    /// <summary>Reported: which set of rules this is.</summary>
    public const int AdvertisementScheme = 2;

    public const string VIPDoubleLobbyAdTimeTip = "VIP_DOUBLE_LOBBY_AD_TIME";

    private const int MostReward = 5;

    public static EntityAdvertisement.Data? VIPDoubleLobbyAdvertisement => RowOf(EPlacement.VIPDoubleLobby);

    public static EntityAdvertisement.Data? VIPDoubleChapterAdvertisement => RowOf(EPlacement.VIPDoubleChapter);

    public static EntityAdvertisement.Data? VIPDoubleRecoverAdvertisement => RowOf(EPlacement.VIPDoubleRecover);

    public static AdvertisementLocalSettings AdvertisementSettings => UserDataManager.Instance.Advertisement;

    private static long LastWatchTime => AdvertisementSettings.LastLobbyWatchTime;

    /// <summary>
    /// A time of 0 falls on the epoch's first day, so an advert never watched counts as not of
    /// today.
    /// </summary>
    private static bool IsLastWatchOfToday => TimeUtil.DateTimeFromEpochWithSeconds(LastWatchTime).Date == TimeUtil.UtcNow.Date;

    public static EPlacement GetEPlacement(ERewardedAdType rewardedAdType)
    {
        switch (rewardedAdType)
        {
            case ERewardedAdType.Lobby:
                return EPlacement.VIPDoubleLobby;
            case ERewardedAdType.Chapter:
                return EPlacement.VIPDoubleChapter;
            case ERewardedAdType.Recover:
                return EPlacement.VIPDoubleRecover;
            default:
                LogUtil.Error("AdvertisementType is illegal! {0}", rewardedAdType);
                return EPlacement.None;
        }
    }

    /// <summary>
    /// No row gives 0, and a row with 8 gives 5.
    /// </summary>
    public static int GetRewardCount(EntityAdvertisement.Data? row) => Math.Min(row?.Reward ?? 0, MostReward);

    public static int GetLobbyAdReward() => GetRewardCount(VIPDoubleLobbyAdvertisement);

    public static int GetChapterAdReward() => GetRewardCount(VIPDoubleChapterAdvertisement);

    /// <summary>
    /// The rules are asked first, so an old count is reset even while no advert is ready.
    /// </summary>
    public static bool IsShowLobbyAd() => IsShowVIPDoubleLobbyAd() && MonetizationUtility.IsReadyForPlacement(EPlacement.VIPDoubleLobby);

    public static bool IsShowChapterAd() => MonetizationUtility.IsReadyForPlacement(EPlacement.VIPDoubleChapter);

    public static bool IsShowRecoverAd() => MonetizationUtility.IsReadyForPlacement(EPlacement.VIPDoubleRecover);

    // These have neither cooldown nor limit.

    public static bool IsShowVIPDoubleChapterAd() => true;

    public static bool IsShowVIPDoubleRecoverAd() => true;

    /// <summary>
    /// A countdown is worth showing only if another advert may follow it today; at the limit this
    /// is false.
    /// </summary>
    public static bool IsInVIPDoubleLobbyAdCountDown() => GetVIPDoubleLobbyADLeftTime() > 0 && IsBelowLimit();

    /// <summary>Seconds until the next one. A new day begins without a wait.</summary>
    public static long GetVIPDoubleLobbyADLeftTime()
    {
        var cooldown = VIPDoubleLobbyAdvertisement?.CD ?? 0;
        if (!IsLastWatchOfToday || cooldown <= 0)
            return 0;
        // Rounded up, so 29.6 seconds before midnight count as 30 and the value is at least 1.
        var untilMidnight = (long)Math.Ceiling((TimeSpan.FromDays(1) - TimeUtil.UtcNow.TimeOfDay).TotalSeconds);
        // With a cooldown of 600 and an advert 200 seconds ago, 400 are left; two minutes before
        // midnight that becomes 120. The upper bound also holds if the clock was set back behind
        // the last watch. Both of its parts are above 0 here, as Clamp needs, since it throws when
        // the maximum is below the minimum.
        return Math.Clamp(LastWatchTime + cooldown - TimeUtil.Timestamp, 0, Math.Min(cooldown, untilMidnight));
    }

    public static void SetVIPDoubleLobbyADLeftDayString(UITextLocalization label)
    {
        // 125 seconds show as 02:05.
        var left = GetVIPDoubleLobbyADLeftTime();
        label.SetParam("TIME", $"{left / 60 % 60:D2}:{left % 60:D2}");
        label.text = VIPDoubleLobbyAdTimeTip;
    }

    /// <summary>The cooldown is over, and the day hasn't had enough.</summary>
    public static bool IsShowVIPDoubleLobbyAd()
    {
        if (LastWatchTime == 0)
            return true;
        // The count belongs to the day of the last advert.
        if (!IsLastWatchOfToday)
        {
            // Without the reset, the count of an earlier day would stand against today's limit as
            // soon as the next advert makes the last watch one of today.
            if (PlayerDataManager.Instance.DailyWatchAdCount > 0)
                PlayerDataManager.Instance.ResetWatchAdCount();
            return true;
        }
        return GetVIPDoubleLobbyADLeftTime() == 0 && IsBelowLimit();
    }

    /// <summary>
    /// The limit is the first number of ParamI; a missing row or an empty list makes it 0, and then
    /// no count is below it.
    /// </summary>
    private static bool IsBelowLimit() => PlayerDataManager.Instance.DailyWatchAdCount < (VIPDoubleLobbyAdvertisement?.ParamI.FirstOrDefault() ?? 0);

    /// <summary>
    /// Rows are found by the name of the enum member, so renaming a member without its row loses
    /// the reward, cooldown and limit.
    /// </summary>
    private static EntityAdvertisement.Data? RowOf(EPlacement placement) => DataEntityManager.Instance.GetAdvertisement(placement.ToString());
}
