using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The diamonds for an advert that was watched.</summary>
internal static class AdvertReward
{
    /// <summary>A payment that failed can be asked for again.</summary>
    /// <param name="position">Adverts of the lobby count for the day and begin the wait for the next one.</param>
    /// <param name="onEnd">Called once, when the diamonds are there or the player has given them up.</param>
    public static void Grant(int diamonds, ERewardedAdPosition position, Action onEnd) => Grant(diamonds, position, onEnd, NewOccasion());

    /// <summary>Each advert is an occasion of its own: however often its diamonds are asked for, they are given once.</summary>
    public static string NewOccasion() => $"advert {Guid.NewGuid():N}";

    private static void Grant(int diamonds, ERewardedAdPosition position, Action onEnd, string advert)
    {
        var (player, isChapter) = (PlayerDataManager.Instance, position == ERewardedAdPosition.ChapterDone);
        var source = isChapter ? ItemSource.res_AdChapterDone : ItemSource.res_watchad;
        player.AddDiamond(diamonds, false, _ =>
        {
            AnalyticsUtility.RewardGet("", source.ToString(), (int)Item.Diamond, diamonds);
            if (!isChapter)
            {
                // The advert counts as soon as it is paid, not when its diamonds have flown to the counter.
                UserDataManager.Instance.RecordLobbyAdvertisement();
                player.AddWatchAdCount();
            }
            AnalyticsUtility.WatchAds(isChapter ? 1 : player.DailyWatchAdCount, position);
            UIPopCommonReward.PopReward([new ItemGroup(Item.Diamond, diamonds)], null, null);
            TellOthers();
            onEnd();
        }, () =>
        {
            if (UIPopCommonWarning.CreateView("TIPS_NETWORK_ERROR_DESC", "TIPS_NETWORK_ERROR_TITLE", "BTN_RETRY", "", false) is not { } warning)
            {
                onEnd();
                return;
            }
            warning.RegisterButton(() => Grant(diamonds, position, onEnd, advert), onEnd);
            warning.Open();
        }, source, occasion: advert);
    }

    /// <summary>Whoever offers adverts looks again whether there is one.</summary>
    public static void TellOthers()
    {
        TamberEventManager.Raise(new WatchAdRefreshEvent());
        TamberEventManager.Raise(new RefreshDiscoverPageViewEvent());
    }
}
