using Quorvel;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.Scene;

/// <summary>The background of the story, and the way from one to the next.</summary>
public class SceneBackgroundManager
{
    private const string SCENE_MASK = "UISceneMask", SCENE_DISTORTION = "UISceneDistortion";

    /// <summary>Width to height of the part of a background that fills a screen.</summary>
    private const float SingleWidthToHeightRatio = 0.82f;

    private UISceneMask? sceneMask;
    private SceneObject? curScene;

    /// <summary>How many screens wide the background is.</summary>
    public int PanelSize { get; private set; } = 1;

    private static StoryDisplayManager DisplayManager => StoryDisplayManager.Instance;

    public void Init()
    {
        if (!sceneMask.Alive())
            sceneMask = LoadWidget<UISceneMask>(SCENE_MASK);
    }

    /// <summary>Empty before the first.</summary>
    public string CurSceneName() => curScene.Alive() ? curScene.Name : "";

    /// <summary>Null where the place doesn't say what time it is.</summary>
    public string? HourHere => curScene.Alive() ? curScene.Get<PlaceHour>()?.Hour : null;

    /// <summary>The layer furthest back. Null without a background.</summary>
    public SceneObject? GetSceneBack() => curScene.Alive() ? curScene.Children.FirstOrDefault() : null;

    /// <param name="exit">Called when the new background stands; the transition may still play.</param>
    public Tween UpdateBG(LineScene ls, Action? exit)
    {
        sceneMask?.ResetMask();
        if (ls.AnimDuration > 0 && curScene.Alive())
            switch (ls.switchType)
            {
                case SceneSwitchType.Fade when sceneMask.Alive():
                    SetSceneMaskColor(ls.Color);
                    DisplayManager.HideAllDisplay();
                    return FadeInAndOutBG(ls.AnimDuration, Show);
                case SceneSwitchType.Distortion:
                    return DistortionInAndOutBG(() => InstantRefreshBG(ls), () => exit?.Invoke());
                case not (SceneSwitchType.Fade or SceneSwitchType.Direct):
                    LogUtil.Error($"[Scene Zoom] error switch Type!! {ls.switchType}");
                    exit?.Invoke();
                    return new Sequence();
            }
        Show();
        return new Sequence();

        void Show()
        {
            InstantRefreshBG(ls);
            exit?.Invoke();
        }
    }

    public void InstantRefreshBG(LineScene ls)
    {
        PreDisplayNewScene();
        curScene = LoadScene(ls.SceneName, StoryScene.SceneParent);
        PostDisplayNewScene(ls);
    }

    /// <summary>Clears the stage.</summary>
    private void PreDisplayNewScene()
    {
        curScene?.Destroy();
        DisplayManager.CharManager.InstantHideAllCharacters();
        DisplayManager.CharManager.PassScene();
        var cameras = DisplayManager.CamManager;
        cameras.ResetSceneCamera();
        cameras.ResetCharCamera();
        cameras.ResetCameraState();
        ResourcesCache.ClearWhenStorySceneLoading();
    }

    private void PostDisplayNewScene(LineScene ls)
    {
        UpdatePanelNum();
        DisplayManager.CamManager.SetCameraPosition(ls.Position);
    }

    /// <summary>A background for somebody else; the current one stays. Null when there is none of that name.</summary>
    public SceneObject? LoadScene(string sceneName, SceneObject? parent)
    {
        if (GetBGObject(sceneName, parent) is not { } scene)
        {
            CrashlyticsUtility.LogHandledError($"SceneBackgroundManager.LoadScene() {sceneName} does not exist.", "no stack");
            return null;
        }
        scene.LocalPosition = default;
        scene.SetLayerRecursively(LayerMaskUtil.LayerScene);
        scene.Name = sceneName;
        return scene;
    }

    /// <param name="sceneName">Only if this is the background; empty: whatever it is.</param>
    /// <param name="isInstant">The state has been played before.</param>
    public void ChangeSceneAnim(string animName, string sceneName, bool isInstant = false)
    {
        if (sceneName != "" && sceneName != CurSceneName())
            LogUtil.Error($"[ChangeSceneAnim] Scene {sceneName} don't show now!");
        else if (!curScene.Alive() || curScene.Get<Animator>() is not { } animator)
            LogUtil.Error($"[ChangeSceneAnim] Scene {sceneName} don't have Animator!");
        else if (isInstant)
            animator.Play(animName, startTime: 1);
        else if (sceneName == "")
            animator.CrossFadeByPart(animName, 0.2f);
        else
            animator.Play(animName);
    }

    /// <summary>The old background leaves in the time in which the new one comes.</summary>
    public Sequence FadeInAndOutBG(float time, Action halfTimeCallBack) => FadeInAndOutBG(time / 2, time / 2, halfTimeCallBack);

    /// <summary>Calls back at the darkest point.</summary>
    public Sequence FadeInAndOutBG(float timeOut, float timeIn, Action halfTimeCallBack)
    {
        var mask = sceneMask!;
        mask.ActivateMask();
        return new Sequence().Append(mask.DOFadeAnim(0, 1, timeOut)).AppendCallback(halfTimeCallBack).Append(mask.DOFadeAnim(1, 0, timeIn))
            .OnKill(mask.ResetMask);
    }

    /// <summary>Whirls the old background away.</summary>
    /// <param name="halfTimeCallBack">The old one is a frozen picture by now: the new one may take its place.</param>
    public Sequence DistortionInAndOutBG(Action halfTimeCallBack, Action endCallBack)
    {
        if (LoadWidget<UISceneDistortion>(SCENE_DISTORTION) is { } distortion)
            distortion.Init(halfTimeCallBack, endCallBack);
        else
        {
            halfTimeCallBack();
            endCallBack();
        }
        return new Sequence();
    }

    private static SceneObject? GetBGObject(string sceneName, SceneObject? parent) =>
        ResourcesAssetHelper.LoadGameObject(ResourcesRoute.StoryScene(StoryDirector.Instance.StoryCode, sceneName), parent);

    /// <summary>Null without a story screen.</summary>
    private static T? LoadWidget<T>(string name) where T : Component =>
        UIStoryScene.UIOverlay is { } layer && layer.Alive() ? ResourcesAsset.Load<T>(ResourcesRoute.UIWidget(name))?.Instantiate(layer) : null;

    /// <summary>Nothing of the mask shows yet: the fade begins a frame later.</summary>
    private void SetSceneMaskColor(string? text) =>
        sceneMask?.SetColor((ANTLRUtility.TryReadColor(text ?? "", out var color) ? color : Color.Black).WithAlpha(0));

    private void UpdatePanelNum()
    {
        var layer = curScene.Alive() ? curScene.Find("s1")?.Get<SpriteRenderer>() : null;
        // Whatever the cameras do, the reader never sees behind the picture.
        if (StoryScene.SceneCamera is { } camera)
            camera.Bounds = layer?.Bounds.Transform(layer.Object.WorldMatrix);
        if (!curScene.Alive())
            return;
        if (layer?.Sprite is not { } picture)
        {
            CustomDebugControl.LogError("Cannot find s1 layer of this scene");
            PanelSize = 1;
            return;
        }
        PanelSize = (int)MathF.Round((float)picture.Area.Width / picture.Area.Height / SingleWidthToHeightRatio, MidpointRounding.ToEven);
    }
}
