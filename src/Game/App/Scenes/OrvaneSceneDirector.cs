using System.Collections;
using System.Numerics;
using Quorvel.Assets;
using Quorvel.Loading;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Scene;

/// <summary>The game goes from one scene to another.</summary>
public sealed class OnSwitchSceneEvent(ESceneType fromType, ESceneType toType) : TamberGameEvent
{
    public readonly ESceneType _fromType = fromType, _toType = toType;
}

/// <summary>Leads from one scene to the next, one change at a time, under the story's loading screen or a plain cover.</summary>
public sealed class OrvaneSceneDirector : Singleton<OrvaneSceneDirector>
{
    /// <summary>Lies between two scenes, so that the old one is gone before the new one loads.</summary>
    public const string EmptyScene = "EmptyScene";

    private ESceneType targetSceneType;
    private UISceneLoading? sceneLoading;
    private SceneObject? mask;

    /// <summary>The story whose cover the loading screen shows. The screen empties this when it has started.</summary>
    public string SceneLoadingStoryCode { get; set; } = "";

    /// <summary>Remembered while the game starts anew in another language.</summary>
    public string SwitchLanguageStoryCode { get; set; } = "";

    /// <summary>The controller that was made last. Its scene may have gone.</summary>
    public IOrvaneScene? CurScene { get; set; }

    public ESceneType CurSceneType => CurScene?.SceneType ?? ESceneType.Loading;

    public bool SceneIsLoading { get; private set; }

    /// <summary>Changes of scene are always allowed.</summary>
    public static bool DisableSceneLoading => false;

    public static string GetScene(ESceneType sceneType) => sceneType switch
    {
        ESceneType.Loading => "LoadingScene",
        ESceneType.Lobby => "LobbyScene",
        ESceneType.Story => "StoryScene",
        _ => throw new ArgumentOutOfRangeException(nameof(sceneType), sceneType, "There is no such scene."),
    };

    /// <summary>Dropped while another change is under way.</summary>
    /// <param name="withLoadingView">The story's loading screen, else a plain cover.</param>
    public void SwitchTo(ESceneType sceneType, bool withLoadingView)
    {
        LogUtil.Information("Enter OrvaneSceneDirector Switch to {0}, {1}", sceneType, SceneIsLoading);
        Begin(sceneType, withLoadingView);
    }

    /// <summary>To the place where the story's reader stands. Dropped like any change: the story that is being opened stays the selected one.</summary>
    public void SwitchToStory(string storyCode, EnterStorySource source, StoryEnterAnalyticsContext? context = null)
    {
        if (SceneIsLoading)
            return;
        PlayerDataManager.Instance.AddVisitedStory(storyCode);
        var director = StoryDirector.Instance;
        director.SwitchChapter(storyCode);
        (director.EnterStorySource, director.EnterStoryAnalyticsContext) = (source, context ?? StoryEnterAnalyticsContext.Empty);
        PlayerDataManager.Instance.Save();
        SwitchTo(ESceneType.Story, withLoadingView: true);
    }

    /// <summary>Past the story's own page.</summary>
    public void DirectEnterStory(string storyCode, EnterStorySource source)
    {
        if (SceneIsLoading)
            return;
        AnalyticsData.SetStorySessionID(storyCode);
        WindowManager.Instance?.ClearAllWindow();
        SwitchToStory(storyCode, source);
        TamberEventManager.Raise(new DirectEnterStoryViewEvent());
    }

    /// <summary>For routines that wait until the new scene stands.</summary>
    public IEnumerator crSwitchTo(ESceneType sceneType, bool withLoadingView)
    {
        LogUtil.Information("Enter OrvaneSceneDirector crSwitch to {0}, {1}", sceneType, SceneIsLoading);
        if (Begin(sceneType, withLoadingView) is { } change)
            yield return change;
    }

    /// <summary>From the way into a story, also before its button for that shows. False elsewhere, and while something is asked there.</summary>
    public bool TryTurnBack()
    {
        if (!sceneLoading.Alive() || WindowManager.Instance?.Popup is not null)
            return false;
        sceneLoading.OnHomeBtn();
        return true;
    }

    /// <summary>Breaks off whatever change is under way. The caller has stopped the story's loading.</summary>
    public void ForceSwitchTo(ESceneType sceneType)
    {
        StopAllRoutines();
        Leave(sceneType);
        sceneLoading?.Object.Destroy();
        sceneLoading = null;
        mask?.Destroy();
        StartRoutine(StartLoadingWithoutUI());
    }

    private Routine? Begin(ESceneType sceneType, bool withLoadingView)
    {
        if (SceneIsLoading)
            return null;
        Leave(sceneType);
        return StartRoutine(withLoadingView ? StartLoadingWithUI() : StartLoadingWithoutUI());
    }

    private void Leave(ESceneType sceneType)
    {
        AurivoxAudioManager.Instance.StopAll();
        targetSceneType = sceneType;
        SceneLoadingStoryCode = sceneType == ESceneType.Story ? StoryDirector.Instance.StoryCode : "";
        TamberEventManager.Raise(new OnSwitchSceneEvent(CurSceneType, sceneType));
        SceneIsLoading = true;
    }

    private IEnumerator StartLoadingWithUI()
    {
        var path = $"UI/{UIStyleManager.Instance.GetUIFolderName(nameof(UISceneLoading))}/{nameof(UISceneLoading)}";
        sceneLoading = ResourcesAssetHelper.LoadGameObject(path, UIChiefDirector.Instance?.overlay.SafeRoot)?.Get<UISceneLoading>();
        sceneLoading?.SetOverlay();
        StopCurrentScene();
        var previous = CurSceneType;
        yield return Wait.For(Scenes.LoadNextFrame(EmptyScene));
        CurScene?.OnExit();
        ResourcesCache.ClearWhenOrvaneSceneLoading(previous, targetSceneType);
        sceneLoading?.SetDefault();
        sceneLoading?.ShowLoadingItems();
        if (targetSceneType == ESceneType.Story)
        {
            StoryLoading.Instance.Run();
            while (StoryLoading.Instance.Status < EStoryLoadingStatus.End)
                yield return Wait.NextFrame;
        }
        while (sceneLoading.Alive() && !sceneLoading.LoadingCompleted)
            yield return Wait.EndOfFrame;
        sceneLoading?.SetOverlay();
        yield return Wait.For(Scenes.LoadNextFrame(GetScene(targetSceneType)));
        EnterCurScene();
        sceneLoading?.Object.Destroy();
        if (targetSceneType == ESceneType.Story)
            StoryLoading.Instance.EndLoading();
        sceneLoading = null;
        SceneIsLoading = false;
    }

    private IEnumerator StartLoadingWithoutUI()
    {
        mask = ResourcesAssetHelper.LoadGameObject($"UI/{UIStyleManager.Instance.GetUIFolderName("UILoadingMask")}/UILoadingMask");
        if (mask is not null)
        {
            mask.LocalPosition = Vector3.Zero;
            mask.SetActive(true);
            // The start-up's own screen stays in sight until the first scene stands.
            mask.Find("Night")?.SetActive(CurSceneType != ESceneType.Loading);
            mask.KeepAcrossScenes();
        }
        yield return Wait.NextFrame;
        var previous = CurScene;
        StopCurrentScene();
        yield return Wait.For(Scenes.LoadNextFrame(GetScene(targetSceneType)));
        if (previous is { SceneType: not ESceneType.Loading })
            ResourcesCache.ClearWhenOrvaneSceneLoading(previous.SceneType, targetSceneType);
        else
            ResourcesCache.CollectAndUnloadUnused();
        // A change that was broken off has made a scene that nobody entered, and the one before still has its views on screen.
        if (BaseOrvaneScene.CurrentScene != previous)
            BaseOrvaneScene.CurrentScene?.OnExit();
        previous?.OnExit();
        EnterCurScene();
        yield return Wait.NextFrame;
        mask?.Destroy();
        mask = null;
        SceneIsLoading = false;
    }

    private void EnterCurScene()
    {
        // A scene without a controller leaves that of the scene before.
        if (CurScene is Component component && component.Alive())
            CurScene.OnEnter();
    }

    private static void StopCurrentScene()
    {
        if (BaseOrvaneScene.CurrentScene.Alive())
            BaseOrvaneScene.CurrentScene.StopAllRoutines();
    }
}
