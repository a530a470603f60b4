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

    /// <summary>For a story in which there is something left to read, and for which the player has no pass and didn't get one last time or too often. One at a time.</summary>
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
        var left = stories.Where(code => code != last && !often.Contains(code) && !Player.HasCompletedStory(code) && LobbyStories.HasMore(code) && !Player.IsInDayPass(code)).ToList();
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
