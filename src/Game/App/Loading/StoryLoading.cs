using System.Collections;
using System.Text.RegularExpressions;
using Fablet.Grammar;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.Loading;

/// <summary>The steps that make a chapter ready, in their order.</summary>
public enum EStoryLoadingStatus
{
    None = -1,
    LoadPosterAndBGM,
    CheckStoryManifest,
    FetchStoryDetails,
    Prepare,
    Download,
    Load,
    End,
}

/// <summary>Makes the chapter that <see cref="StoryDirector"/> has selected ready, while the story's loading screen shows.</summary>
public sealed partial class StoryLoading : StepLoading<StoryLoading, EStoryLoadingStatus>
{
    private string storyCode = "";
    private int chapterIndex;
    private int scriptVersion;

    /// <summary>Held, so that its picture is there when the chapter opens.</summary>
    private SceneObject? firstScene;

    public StoryLoading() => Status = EStoryLoadingStatus.None;

    protected override string Subject => $" story={storyCode} chapter={chapterIndex}";

    protected override Action WayBack => BackToLobby;

    /// <summary>Always from the first step on.</summary>
    public void Run()
    {
        ResetLoading();
        var director = StoryDirector.Instance;
        (storyCode, chapterIndex, scriptVersion) = (director.StoryCode, director.ChapterIndex, director.ScriptVersion);
        AnalyticsUtility.StoryLoadingStart(storyCode, director.CurChapterIsNew, chapterIndex);
        LogUtil.Information($"[StoryLoading] Loading started. story={storyCode} chapter={chapterIndex} scriptVersion={scriptVersion} network={NetworkUtility.Reachability}");
        Start(LoadingEntry());
    }

    /// <summary>Stays at its step.</summary>
    public override void Stop()
    {
        base.Stop();
        firstScene = null;
    }

    /// <summary>The chapter is on screen.</summary>
    public void EndLoading()
    {
        PlayerDataManager.Instance.UpdatePVInfo(storyCode);
        AnalyticsUtility.StoryLoadingEnd(storyCode, StoryDirector.Instance.CurChapterIsNew, chapterIndex);
        ResetLoading();
    }

    protected override (EStoryLoadingStatus Status, Func<IEnumerator> Run)[] InitSteps() =>
    [
        (EStoryLoadingStatus.LoadPosterAndBGM, LoadPosterAndBGM),
        (EStoryLoadingStatus.CheckStoryManifest, CheckStoryManifest),
        (EStoryLoadingStatus.FetchStoryDetails, FetchStoryDetails),
        (EStoryLoadingStatus.Prepare, Prepare),
        (EStoryLoadingStatus.Download, DownloadAssets),
        (EStoryLoadingStatus.Load, LoadAssets),
    ];

    protected override void Complete()
    {
        Status = EStoryLoadingStatus.End;
        AnalyticsUtility.ChapterAssetDownloadEnd("");
        LogUtil.Information($"[StoryLoading] Loading completed. story={storyCode} chapter={chapterIndex} scriptVersion={scriptVersion}");
    }

    private void ResetLoading()
    {
        Stop();
        DownloadProgress = 0;
        Status = EStoryLoadingStatus.None;
    }

    private IEnumerator LoadingEntry()
    {
        AnalyticsUtility.ChapterAssetDownloadBegin("");
        yield return Next(Status);
    }

    private IEnumerator FetchStoryDetails()
    {
        var player = PlayerDataManager.Instance;
        bool? isFetched = true;
        // Another device may have read on: without the server's word the copy on this device would replace that reading.
        if (!player.ContainsStoryDetail(storyCode))
        {
            isFetched = null;
            player.FetchStoryDetail(storyCode, (_, success) => isFetched = success);
            while (isFetched is null)
                yield return Wait.NextFrame;
        }
        // The first chapter takes over what the parts before have left.
        var parts = chapterIndex == 1 ? GameConfigManager.Instance.GetPreviousStoriesInSeries(storyCode) ?? [] : [];
        var before = parts.FindAll(code => !player.ContainsStoryDetail(code));
        if (isFetched == true && before.Count > 0)
        {
            isFetched = null;
            player.FetchStoryDetails(before, success => isFetched = success);
            while (isFetched is null)
                yield return Wait.NextFrame;
        }
        if (isFetched == false)
        {
            LogUtil.Error($"[StoryLoading] FetchStoryDetails failed. story={storyCode} requestedStoryCount={before.Count + 1} network={NetworkUtility.Reachability}");
            ShowRetryView(FetchStoryDetails);
            yield break;
        }
        StoryDirector.Instance.SDM.InitCurStoryChapter(storyCode, chapterIndex);
        StoryDirector.Instance.SDM.TryCheckInheritData();
        yield return player.RecallPaidOptions(storyCode);
        yield return Next(EStoryLoadingStatus.FetchStoryDetails);
        // Also when a later step has failed: who closes the game now begins there again.
        UserDataManager.Instance.SetLastPosition(storyCode);
    }

    private void BackToLobby()
    {
        AnalyticsData.ResetStorySession();
        Stop();
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
    }

    private IEnumerator LoadAssets()
    {
        DataEntityManager.Instance.EnterStory(storyCode);
        DataEntityManager.Instance.SwitchChapter(storyCode, chapterIndex, scriptVersion);
        AurivoxAudioManager.Instance.LoadStoryBanks(storyCode, chapterIndex);
        PlayerDataManager.Instance.InitStoryItem(storyCode);
        PlayerDataManager.Instance.LastStory = storyCode;
        AnalyticsUtility.UpdateLastStoryProperty(storyCode);
        // Reading a script for the first time makes the tables by which all are read.
        Task.Run(static () => ScriptChecker.Check("*Start\nNarrator: Rain.\n*Finish"));
        LoadFirstScene();
        yield return Next(EStoryLoadingStatus.Load);
    }

    /// <summary>
    /// Its picture is decoded while the loading bar still fills. Which one it is, only the replay of the passed lines tells for sure;
    /// the number of these lines nearly always does.
    /// </summary>
    private void LoadFirstScene()
    {
        if (!ResourcesAsset.TryLoad<TextAsset>(ResourcesRoute.StoryMinScript(storyCode, chapterIndex, scriptVersion), out var script))
            return;
        var (name, line, counted) = ("", 0, 0);
        foreach (Match scene in SceneCommand().Matches(script.Text))
        {
            line += script.Text.AsSpan(counted, scene.Index - counted).Count('\n');
            counted = scene.Index;
            if (name.Length > 0 && line > StoryDirector.Instance.SDM.CurChapterLine)
                break;
            name = scene.Groups[1].Value;
        }
        if (name.Length > 0)
            ResourcesAsset.TryLoad(ResourcesRoute.StoryScene(storyCode, name), out firstScene);
    }

    [GeneratedRegex(@"^\*Scene\b[ \t]*(?:\([^)\n]*\))?[ \t]*([\w.-]+)", RegexOptions.Multiline)]
    private static partial Regex SceneCommand();
}
