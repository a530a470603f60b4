using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel;

/// <summary>Tells the ground floor what it has to know of the game.</summary>
internal sealed class GameUpstairs : Upstairs
{
    public override ESceneType Scene => BaseOrvaneScene.CurrentSceneType;

    public override (string Story, int Index) OpenChapter => (StoryDirector.Instance.StoryCode, StoryDirector.Instance.ChapterIndex);

    public override bool HasContent => GameLoading.Instance.Status >= ELoadingStatus.LoadConfig;

    public override bool IsForDevelopers => RuntimeIndicator.EnableIndicator;

    public override bool IsSessionLost => RequestManager.InSessionFailedProcessing;

    public override ELanguageCode Language
    {
        get => AnalyticsData.ChosenLanguage = (ELanguageCode)Settings.LanguageCode;
        set => Settings.ChangeLanguageCode((int)value, isRefresh: false);
    }

    public override bool IsMusicOn => Settings.IsMusicOn;

    public override bool IsSoundOn => Settings.IsSoundOn;

    public override bool KnowsPlayer => Player.IsValid();

    public override (int Plan, long Start, long End) ReadingSeason =>
        (Player.ReadingRewardConfigId, Player.GetaReadingRewardStartTime(), Player.GetaReadingRewardEndTime());

    private static UserDataManager Settings => UserDataManager.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public override BriefStoryData? GetStoryBrief(string? storyCode) => Player.GetStoryBrief(storyCode);

    public override bool HasPlayed(string storyCode) => Player.HasReadStory(storyCode) || Player.VisitedStories.Contains(storyCode);

    public override List<string> GetStoriesWithCompletedLast(List<string> storyCodes) => Player.GetStoriesWithCompletedLast(storyCodes);

    public override List<string> GetCarouselStoriesForDisplay(List<string> storyCodes, int maxCount) => Player.GetCarouselStoriesForDisplay(storyCodes, maxCount);

    public override void ReportFault(string message, string stackTrace) => CrashlyticsHelper.LogException(message, stackTrace);

    public override void NoteForFaults(string message) => CrashlyticsHelper.Log(message);

    public override void ReportHostChange(string configUrl, string resUrl, string audioUrl) => AnalyticsUtility.SwitchCDN(configUrl, resUrl, audioUrl);

    public override void ReportHttpError(string url, string path, string encodedPath, long httpCode, string ranges, string error, long start, long size) =>
        AnalyticsUtility.AssetDownloadHttpError(url, path, encodedPath, httpCode, ranges, error, start, size);

    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "Program, tests and tools begin in different places, and each needs it.")]
    internal static void MoveIn() => Game = new GameUpstairs();
}
