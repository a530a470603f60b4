/*
 * Decides whether a lobby advert may be offered, from the time of the last one, the day's count in
 * the player data and the advert's row. MayWatchInLobby holds the rules, and IsShowLobbyAd also
 * asks whether an advert is ready. The question can write too: on a new day it resets the count.
 */
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>When the player may watch an advert for a reward, and what it brings.</summary>
public static class AdvertisementManager
{
    private const int MostReward = 5;

    private static EntityAdvertisement.Data? Lobby => DataEntityManager.Instance.GetAdvertisement("VIPDoubleLobby");

    private static long LastWatchTime => UserDataManager.Instance.Advertisement.LastLobbyWatchTime;

    public static EPlacement GetEPlacement(ERewardedAdType type)
    {
        switch (type)
        {
            case ERewardedAdType.Lobby:
                return EPlacement.VIPDoubleLobby;
            case ERewardedAdType.Chapter:
                return EPlacement.VIPDoubleChapter;
            case ERewardedAdType.Recover:
                return EPlacement.VIPDoubleRecover;
            default:
                LogUtil.Error("AdvertisementType is illegal! {0}", type);
                return EPlacement.None;
        }
    }

    /// <summary>
    /// A row with 8 gives 5, and a missing row gives 0.
    /// </summary>
    public static int GetLobbyAdReward() => Math.Min(Lobby?.Reward ?? 0, MostReward);

    public static int GetChapterAdReward() => Math.Min(DataEntityManager.Instance.GetAdvertisement("VIPDoubleChapter")?.Reward ?? 0, MostReward);

    public static bool IsShowLobbyAd() => MayWatchInLobby() && MonetizationUtility.IsReadyForPlacement(EPlacement.VIPDoubleLobby);

    /// <summary>
    /// False once the day's limit is reached, even if the cooldown still runs.
    /// </summary>
    public static bool IsInVIPDoubleLobbyAdCountDown() => GetVIPDoubleLobbyADLeftTime() > 0 && IsBelowLimit();

    /// <summary>Seconds until the next one.</summary>
    public static long GetVIPDoubleLobbyADLeftTime() => LastWatchTime == 0 ? 0 : Math.Max(0, LastWatchTime + (Lobby?.CD ?? 0) - TimeUtil.Timestamp);

    public static void SetVIPDoubleLobbyADLeftDayString(UITextLocalization label)
    {
        // Minutes and seconds, two digits each: 125 seconds show as 02:05.
        var left = GetVIPDoubleLobbyADLeftTime();
        label.SetParam("TIME", $"{left / 60 % 60:D2}:{left % 60:D2}");
        label.text = "VIP_DOUBLE_LOBBY_AD_TIME";
    }

    /// <summary>
    /// The limit is the first number of ParamI. Without a row or a number it is 0, and no count is
    /// below that.
    /// </summary>
    private static bool IsBelowLimit() => PlayerDataManager.Instance.DailyWatchAdCount < (Lobby?.ParamI.FirstOrDefault() ?? 0);

    private static bool MayWatchInLobby()
    {
        if (LastWatchTime == 0)
            return true;
        // The count is of the day of the last one.
        if (TimeUtil.DateTimeFromEpochWithSeconds(LastWatchTime).Date < TimeUtil.UtcNow.Date)
        {
            if (PlayerDataManager.Instance.DailyWatchAdCount > 0)
                PlayerDataManager.Instance.ResetWatchAdCount();
            return true;
        }
        // On the same day both must hold: the cooldown is over and the count is below the limit.
        return GetVIPDoubleLobbyADLeftTime() == 0 && IsBelowLimit();
    }
}
