using System.Collections;
using System.Text.RegularExpressions;
using Fablet.Grammar;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UI;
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
public sealed partial class StoryLoading : Singleton<StoryLoading>
{
    private Routine? loadingCoroutine;
    private Dictionary<EStoryLoadingStatus, Func<IEnumerator>>? steps;
    private string storyCode = "";
    private int chapterIndex;
    private int scriptVersion;

    /// <summary>Held, so that its picture is there when the chapter opens.</summary>
    private SceneObject? firstScene;

    public EStoryLoadingStatus Status { get; private set; } = EStoryLoadingStatus.None;

    /// <summary>Of the download step; 0…1.</summary>
    public float DownloadProgress { get; private set; }

    /// <summary>Always from the first step on.</summary>
    public void Run()
    {
        ResetLoading();
        InitSteps();
        var director = StoryDirector.Instance;
        (storyCode, chapterIndex, scriptVersion) = (director.StoryCode, director.ChapterIndex, director.ScriptVersion);
        AnalyticsUtility.StoryLoadingStart(storyCode, director.CurChapterIsNew, chapterIndex);
        LogUtil.Information($"[StoryLoading] Loading started. story={storyCode} chapter={chapterIndex} scriptVersion={scriptVersion} network={NetworkUtility.Reachability}");
        loadingCoroutine = StartRoutine(LoadingEntry());
    }

    /// <summary>Stays at its step.</summary>
    public void Stop()
    {
        loadingCoroutine?.Stop();
        loadingCoroutine = null;
        firstScene = null;
    }

    /// <summary>The chapter is on screen.</summary>
    public void EndLoading()
    {
        PlayerDataManager.Instance.UpdatePVInfo(storyCode);
        AnalyticsUtility.StoryLoadingEnd(storyCode, StoryDirector.Instance.CurChapterIsNew, chapterIndex);
        ResetLoading();
    }

    /// <summary>A fault that no step has foreseen would leave the reader before a bar that never fills.</summary>
    protected override void OnUpdate()
    {
        if (loadingCoroutine is not { HasFailed: true } || !steps!.TryGetValue(Status, out var step))
            return;
        loadingCoroutine = null;
        ShowRetryView(step);
    }

    private void ResetLoading()
    {
        Stop();
        DownloadProgress = 0;
        Status = EStoryLoadingStatus.None;
    }

    private void InitSteps() => steps ??= new Dictionary<EStoryLoadingStatus, Func<IEnumerator>>
    {
        [EStoryLoadingStatus.LoadPosterAndBGM] = LoadPosterAndBGM,
        [EStoryLoadingStatus.CheckStoryManifest] = CheckStoryManifest,
        [EStoryLoadingStatus.FetchStoryDetails] = FetchStoryDetails,
        [EStoryLoadingStatus.Prepare] = Prepare,
        [EStoryLoadingStatus.Download] = DownloadAssets,
        [EStoryLoadingStatus.Load] = LoadAssets,
    };

    private IEnumerator LoadingEntry()
    {
        AnalyticsUtility.ChapterAssetDownloadBegin("");
        yield return Next(Status);
    }

    private IEnumerator Next(EStoryLoadingStatus status)
    {
        if (steps!.TryGetValue(status + 1, out var step))
        {
            LogUtil.Information("[{0}] Enter step: {1}. story={2} chapter={3}", nameof(StoryLoading), status + 1, storyCode, chapterIndex);
            yield return step();
            yield break;
        }
        Status = EStoryLoadingStatus.End;
        AnalyticsUtility.ChapterAssetDownloadEnd("");
        LogUtil.Information($"[StoryLoading] Loading completed. story={storyCode} chapter={chapterIndex} scriptVersion={scriptVersion}");
    }

    private IEnumerator FetchStoryDetails()
    {
        Status = EStoryLoadingStatus.FetchStoryDetails;
        var player = PlayerDataManager.Instance;
        bool? isFetched = true;
        // Another device may have read on: without the server's word the device's copy would go over it.
        if (!player.ContainsStoryDetail(storyCode))
        {
            isFetched = null;
            player.FetchStoryDetail(storyCode, (_, success) => isFetched = success);
            while (isFetched is null)
                yield return Wait.NextFrame;
        }
        // The first chapter takes over what the parts before have left.
        var before = (chapterIndex == 1 ? GameConfigManager.Instance.GetPreviousStoriesInSeries(storyCode) ?? [] : []).FindAll(code => !player.ContainsStoryDetail(code));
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
        yield return Next(EStoryLoadingStatus.FetchStoryDetails);
        // Also when a later step has failed: who closes the game now begins there again.
        UserDataManager.Instance.SetLastPosition(storyCode);
    }

    /// <summary>Lets the reader start a failed step again, or turn back.</summary>
    private void ShowRetryView(Func<IEnumerator> retryHandler) =>
        ShowRetryView(() => loadingCoroutine = StartRoutine(retryHandler()), retryHandler.Method.Name);

    private void ShowRetryView(Action retryHandler, string handlerName)
    {
        if (UIPopCommonWarningMin.AboutNetwork("BTN_RETRY", "BTN_BACK_TO_LOBBY") is not { } view)
            return;
        view.RegisterButton(
            () =>
            {
                LogUtil.Information($"[StoryLoading] Retry selected. handler={handlerName} story={storyCode} chapter={chapterIndex}");
                retryHandler();
            },
            () =>
            {
                LogUtil.Information($"[StoryLoading] Back to lobby selected after failure. handler={handlerName} story={storyCode} chapter={chapterIndex}");
                BackToLobby();
            });
        view.Open();
    }

    private void BackToLobby()
    {
        AnalyticsData.ResetStorySession();
        Stop();
        OrvaneSceneDirector.Instance.ForceSwitchTo(ESceneType.Lobby);
    }

    private IEnumerator LoadAssets()
    {
        Status = EStoryLoadingStatus.Load;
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
