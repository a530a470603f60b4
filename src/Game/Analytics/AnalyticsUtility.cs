/// <summary>The events that the game reports. No service is connected: nothing is sent.</summary>
public static partial class AnalyticsUtility
{
    public static void StartLoadingBegin() { }

    /// <param name="error">Empty when all went well, here as below.</param>
    public static void StartLoadingEnd(string error) { }

    public static void StoryLoadingStart(string storyName, bool isEverLoaded, int chapterIndex) { }

    public static void StoryLoadingEnd(string storyName, bool isEverLoaded, int chapterIndex) { }

    public static void ChapterAssetDownloadBegin(string step) { }

    public static void ChapterAssetDownloadEnd(string error) { }

    public static void ChooseStory(string storyCode, int chapterIndex, EnterStorySource source) { }

    public static void StartStoryChoice(string storyName, string choiceName, int chapterIndex) { }

    public static void InputNameStart(string firstName, string lastName, string storyName, int chapterIndex) { }

    public static void InputNameConfirm(string firstName, string lastName, string storyName, int chapterIndex) { }

    public static void Intimacy(string character, string? storyName, string type, int point, int chapterID) { }

    public static void AdjustFinishChapterMilestone(int totalCompletedChaptersAllBooks) { }

    public static void PairingChanged(EPairing previous, EPairing current, string reason) { }

    public static void UpdateBookProperties() { }

    /// <summary>A story's tile was really seen.</summary>
    public static void StoryImpression(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext context) { }

    /// <summary>A story's own page opens.</summary>
    public static void ClickStory(string storyCode, int chapterIndex, EnterStorySource source, StoryEnterAnalyticsContext context) { }

    /// <summary>The reader goes from there into the story.</summary>
    public static void ClickStoryDetail(string storyCode, int chapterIndex, EnterStorySource source, StoryEnterAnalyticsContext context) { }

    public static void ResetBook(string storyCode) { }

    public static void ResetChapter(string storyCode, int chapterIndex) { }

    /// <summary>Which variant of the covers this device shows.</summary>
    public static void UpdatePosterABTestProperty() { }

    public static void UpdatedDayReadtimeProperty() { }

    public static void UpdateNotificationProperty() { }

    public static void UpdatePairingProperty() { }

    public static void UpdateVIPProperty() { }

    public static void ChapterFinishTime(string storyName, long seconds, int chapterIndex) { }

    public static void AdjustFirstFinishChapter() { }

    /// <param name="date">As the number 20250131.</param>
    public static void DayReadTime(int seconds, int date) { }

    public static void StoryChapterProgress(string storyName, string intimacyRank, int chapterID, int readTimes, int scriptVersion) { }

    public static void StoryChapterDone(string storyName, string intimacyRank, int chapterID, int totalChapterCount, int readTimes, int scriptVersion) { }

    public static void StoryDone(string storyName, bool isFirst, int bookChapterCount, int completedChapterIndex) { }

    public static void StoryScriptTag(string storyCode, string tagName, int chapterId, int scriptVersion) { }

    public static void StoryTag(string tag, string storyName, int chapterID, string face, string hair, string outfit, IReadOnlyList<string> accessoryNames, int scriptVersion) { }

    /// <param name="payMoney">What the player spent in the store for this choice.</param>
    /// <param name="resources">What a choice of looks puts on, as "hair:bob".</param>
    public static void StoryChoice(string character, string face, string hair, string storyName, string choiceName, string outfit,
        IReadOnlyList<string> accessoryNames, int optionID, int chapterID, double payMoney, int totalCost, int scriptVersion, string resources) { }

    /// <summary>Content comes from other hosts now.</summary>
    public static void SwitchCDN(string configUrl, string resUrl, string audioUrl) { }

    /// <param name="path">On the host, as <paramref name="encodedPath"/> asks for it.</param>
    /// <param name="start">Of the range that was asked for.</param>
    public static void AssetDownloadHttpError(string url, string path, string encodedPath, long httpCode, string ranges, string error, long start, long size) { }
}
