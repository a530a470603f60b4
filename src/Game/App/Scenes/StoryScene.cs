using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.Loading;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>The scene in which chapters are read. Its cameras and parents are there for everybody as long as it lives.</summary>
public sealed class StoryScene : BaseOrvaneScene
{
    private const int ReadTimeRecordingFrequency = 30;

    [Field] private SceneObject? sceneParent, characterParent, characterParentNormal, characterParentAnimBG, storyParent, cgParent;
    [Field] private Camera? sceneCamera, characterCamera, frontCharacterCamera;

    /// <summary>Seconds without a touch or a key after which nobody reads any more.</summary>
    [Field] private float noTouchActionInterval = 60;

    /// <summary>The root of the story's interface.</summary>
    private SceneObject? storyScene;

    private SceneObject? storyTopBar, testerTools;
    private Tween? noTouchTweener;
    private Routine? readTimeCalculator;
    private bool isReading;

    /// <summary>For writers: not empty, the game opens in this story, at the beginning of <see cref="TestStoryChapter"/>.</summary>
    public static string TestStoryCode { get; set; } = "";

    public static int TestStoryChapter { get; set; } = 1;

    /// <summary>Of the chapter's script, for a chapter that has several; null: the newest.</summary>
    public static int? TestScriptVersion { get; set; }

    /// <summary>Read in place of the chapter's own script, as writers keep it; null: that one.</summary>
    public static string? TestScript { get; set; }

    /// <summary>Of the background and the effects on it. Null without a story scene, like the others.</summary>
    public static SceneObject? SceneParent { get; private set; }

    public static SceneObject? CharacterParentNormal { get; private set; }

    /// <summary>Of animated backgrounds.</summary>
    public static SceneObject? CharacterParentAnimBG { get; private set; }

    public static SceneObject? StoryParent { get; private set; }

    /// <summary>Of clips that fill the screen.</summary>
    public static SceneObject? CGParent { get; private set; }

    public static Camera? SceneCamera { get; private set; }

    public static Camera? CharacterCamera { get; private set; }

    /// <summary>For effects in front of the characters.</summary>
    public static Camera? FrontCharacterCamera { get; private set; }

    public override void OnEnter()
    {
        base.OnEnter();
        InitSDKOrManager();
        LoadChiefDirector();
        GameLoading.Instance.Run();
        if (GameLoading.Instance.Status == ELoadingStatus.End)
            PostGameLoadingEnd();
        else
            StartRoutine(WaitForLoadingEnd());
        MainCamera?.Object.SetActive(false);
        storyParent?.SetActive(true);
    }

    public override void OnExit()
    {
        base.OnExit();
        StopReadTimeCalculator();
        if (StoryDisplayManager.IsInstanceExist && StoryDisplayManager.Instance.UIManager is { } story && story.Alive())
            story.HUDManager.RemoveListener();
        storyParent?.SetActive(false);
        DestroyViews();
        foreach (var view in UIChiefDirector.Instance?.StoryMiddleUISafeRoot.Children.ToArray() ?? [])
            view.Destroy();
        // Windows that are still open would lie over the lobby, whose managers don't know them.
        WindowManager.Instance?.DestroyAllWindow();
        SubviewManager.Instance?.DestroyAllWindow();
        LobbyScene.IsFromStory = true;
        AurivoxAudioManager.Instance.StopAll();
        AurivoxAudioManager.Instance.LoadBaseAssets();
    }

    public override void EnterMiniGame(string gameType) => ShowStory(false);

    public override void LeaveMiniGame(string gameType) => ShowStory(true);

    protected override void OnCreate()
    {
        base.OnCreate();
        (SceneParent, CharacterParentNormal, CharacterParentAnimBG) = (sceneParent, characterParentNormal, characterParentAnimBG);
        (StoryParent, CGParent) = (storyParent, cgParent);
        (SceneCamera, CharacterCamera, FrontCharacterCamera) = (sceneCamera, characterCamera, frontCharacterCamera);
        // The story player switches it on when the first picture stands.
        sceneCamera?.Object.SetActive(false);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (TestStoryCode.Length > 0 && CurrentScene is null)
            OnEnter();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<StopReadingTimerEvent>(OnStopReadingTimerEvent);
    }

    protected override void OnUpdate() => NoTouchCheck();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // A forced change of scene may come before this one could be left in order.
        DestroyViews();
        // The next story's scene may be there already.
        if (SceneCamera != sceneCamera)
            return;
        SceneParent = CharacterParentNormal = CharacterParentAnimBG = StoryParent = CGParent = null;
        SceneCamera = CharacterCamera = FrontCharacterCamera = null;
    }

    private void PostGameLoadingEnd()
    {
        LoadPrefab();
        StoryDirector.Instance.InitStory();
        TamberEventManager.Raise(new QuestionnaireStateChangeEvent());
        OrvaneIAPUtility.Instance.RetryInitPurchase();
        var director = StoryDirector.Instance;
        AnalyticsUtility.ChooseStory(director.StoryCode, director.ChapterIndex, director.EnterStorySource);
        TamberEventManager.Raise(new InStoryEvent());
        StartReadTimeCalculator();
    }

    private void LoadPrefab()
    {
        if (!storyScene.Alive())
            storyScene = UIChiefDirector.Instance?.LoadStoryScene();
        storyScene?.SetActive(true);
        if (!storyTopBar.Alive())
            storyTopBar = UIChiefDirector.Instance?.LoadStoryTopBar();
        storyTopBar?.SetActive(true);
        if (RuntimeIndicator.EnableIndicator && !testerTools.Alive())
            testerTools = ResourcesAssetHelper.LoadCacheObject(CheatToolController.Template, UIChiefDirector.Instance?.overlay.SafeRoot);
    }

    /// <summary>The scene was opened on its own: the test story begins as soon as the game has started.</summary>
    private IEnumerator WaitForLoadingEnd()
    {
        while (GameLoading.Instance.Status < ELoadingStatus.End)
            yield return Wait.NextFrame;
        if (FindTestFault() is { } fault)
        {
            LogUtil.Error(fault);
            GameLoop.Quit(exitCode: 2);
            yield break;
        }
        var (director, catalogue) = (StoryDirector.Instance, GameConfigManager.Instance);
        PlayerDataManager.Instance.AddVisitedStory(TestStoryCode);
        director.SwitchChapter(TestStoryCode);
        director.ChapterIndex = TestStoryChapter;
        var version = TestScriptVersion ?? catalogue.GetStoryData(TestStoryCode)!.LatestScriptVersion;
        director.ScriptVersion = catalogue.GetChapterScriptVersion(TestStoryCode, TestStoryChapter, version);
        StoryLoading.Instance.Run();
        yield return Wait.While(static () => StoryLoading.Instance.Status < EStoryLoadingStatus.End);
        EarlierChapters.Read(TestStoryCode, TestStoryChapter, TestScriptVersion);
        if (TestScript is not null)
            director.SetCheatTestScript(TestScript, TestStoryCode, TestStoryChapter);
        PostGameLoadingEnd();
        StoryLoading.Instance.EndLoading();
    }

    private static string? FindTestFault()
    {
        var (catalogue, name) = (GameConfigManager.Instance, $"{TestStoryCode}.{TestStoryChapter}");
        var chapters = catalogue.GetTotalUpdatedChapterCount(TestStoryCode);
        if (chapters == 0)
            return $"There is no story {TestStoryCode}.";
        if (chapters < TestStoryChapter)
            return $"There is no chapter {name}: the last one is {TestStoryCode}.{chapters}.";
        if (TestScriptVersion is { } version && catalogue.GetChapterScriptVersion(TestStoryCode, TestStoryChapter, version) != version)
            return $"There is no version {version} of {name}.";
        return null;
    }

    private void DestroyViews()
    {
        storyScene?.Destroy();
        storyTopBar?.Destroy();
        testerTools?.Destroy();
        storyScene = storyTopBar = testerTools = null;
    }

    private void ShowStory(bool isShown)
    {
        storyScene?.SetActive(isShown);
        characterParent?.SetActive(isShown);
    }

    // Reading time

    private void StartReadTimeCalculator()
    {
        RecordReadTime();
        readTimeCalculator = CallLater(ReadTimeRecordingFrequency, RecordReadTime, ReadTimeRecordingFrequency);
    }

    private void StopReadTimeCalculator()
    {
        readTimeCalculator?.Stop();
        RecordReadTime();
    }

    private void OnStopReadingTimerEvent(StopReadingTimerEvent _) => StopReadTimeCalculator();

    private void RecordReadTime()
    {
        if (!isReading)
            return;
        StoryDirector.Instance.SDM.SetReadDuration(ReadTimeRecordingFrequency);
        PlayerDataManager.Instance.SetDailyReadDuration(ReadTimeRecordingFrequency);
    }

    private void OnNoTouchAction() => isReading = false;

    private void NoTouchCheck()
    {
        if (Input.IsPointerDown || Input.HasActed)
        {
            noTouchTweener?.Kill();
            noTouchTweener = null;
            isReading = true;
        }
        else
            noTouchTweener ??= Tweens.Call(noTouchActionInterval, OnNoTouchAction).OwnedBy(this);
    }
}
