using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.DayPassSystem;

/// <summary>A day pass opens one story without tickets for a while. Now and then the player gets one for nothing.</summary>
public sealed class DayPassManager : SimpleSingleton<DayPassManager>
{
    /// <summary>The product, and the server's list of stories that are given away.</summary>
    public const string DayPassPurchaseId = "DayPass";

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <summary>
    /// Gives a free pass for one of the listed stories, if none runs yet. The player has something left to read in this story and no pass for it, and
    /// didn't get its pass last time or too often.
    /// </summary>
    /// <param name="isPop">Tells the player.</param>
    public bool TryGetFreeDayPass(bool isPop)
    {
        if (Player.HasFreeDayPassCard())
            return false;
        if (GameConfigManager.Instance.GetSpecialRecommendStories(DayPassPurchaseId) is not { } stories)
        {
            CrashlyticsUtility.LogException("The server recommends no stories for day passes.", nameof(TryGetFreeDayPass));
            return false;
        }
        var (last, often) = (Player.GetDayPassLastStoryCode(), Player.GetAllMaxShowTimesDayPassStory());
        var left = stories.Where(code => code != last && !often.Contains(code)
            && !Player.HasCompletedStory(code) && LobbyStories.HasMore(code) && !Player.IsInDayPass(code)).ToList();
        if (left.Count == 0 || left[Random.Shared.Next(left.Count)] is not { } story || !Player.AddFreeDayPassCard(story))
            return false;
        Player.UpdateDayPassLastStoryCode(story);
        Player.UpdateDayPassStorySelectedTimes(story);
        AnalyticsUtility.DayPassFree(story);
        if (isPop && WindowManager.Instance?.LoadPanel<UIPopFreeDayPassCard>(nameof(UIPopFreeDayPassCard)) is { } card)
        {
            card.Init(story);
            card.Open();
        }
        return true;
    }

    public void BuyDayPass(string storyCode, PayOrigin origin)
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(DataEntityManager.Instance.GetStoreInfoData(DayPassPurchaseId), origin,
            new() { ["DayPassStoryCode"] = storyCode });
    }
}
