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

    /// <summary>The story whose free pass the player hasn't heard of yet.</summary>
    private static string UntoldKey => $"UntoldDayPass_{Player.UserId}";

    /// <summary>
    /// Gives a free pass for one of the listed stories, if none runs yet. The player has something left to read in this story and no pass for it, and
    /// didn't get its pass last time or too often.
    /// </summary>
    /// <param name="isPop">Tells the player, also of one that came quietly before. Its day begins anew then.</param>
    public bool TryGetFreeDayPass(bool isPop)
    {
        var isGiven = TryGive();
        if (isPop)
            TellOnce();
        return isGiven;
    }

    private static bool TryGive()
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
        Preferences.SetText(UntoldKey, story);
        return true;
    }

    private static void TellOnce()
    {
        if (Player.GetFreeDayPassCardStory() is not { } story || Preferences.GetText(UntoldKey) != story || !LobbyStories.HasMore(story)
            || WindowManager.Instance?.LoadPanel<UIPopFreeDayPassCard>(nameof(UIPopFreeDayPassCard)) is not { } card)
            return;
        Preferences.Delete(UntoldKey);
        Player.RestartDayPass(story);
        card.Init(story);
        card.Open();
    }

    public void BuyDayPass(string storyCode, PayOrigin origin)
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        OrvaneIAPUtility.Instance.ProcessShopPackPayment(DataEntityManager.Instance.GetStoreInfoData(DayPassPurchaseId), origin,
            new() { ["DayPassStoryCode"] = storyCode });
    }
}
