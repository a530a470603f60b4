// What players win, spend and do for it.
public static partial class AnalyticsUtility
{
    /// <param name="source">Name of an <see cref="ItemSource"/>.</param>
    public static void RewardGet(string orderID, string source, int itemId, int count, int dailyLoginProcess = 0, string customize_name = "", int progressId = 0) { }

    /// <param name="useSource">Name of an <see cref="ItemUseSource"/>.</param>
    public static void ResUseItem(int itemId, int count, string useSource, string customize_name = "") { }

    public static void TaskGet(string taskType, int taskId, int schedule) { }

    public static void AdPlay(string position) { }

    /// <param name="position">Where the advert was shown.</param>
    public static void AdRevenue(string position, double revenue, string revenuePrecision) { }

    public static void WatchAds(int times, ERewardedAdPosition position) { }

    public static void Feedback(string storyName, string details) { }

    public static void DayPassFree(string storyName) { }

    public static void UpdateAdsABTestProperty() { }

    /// <param name="completedPicture">0 while pieces are missing.</param>
    public static void JigsawProgress(int picture, int piece, int completedPicture) { }

    public static void UpdateReadingLisenceProperty() { }

    public static void LisenceLevelup(LisenceLevelupType type) { }
}
