using Quorvel.UI;

namespace Quorvel.Scene;

/// <summary>Base of the scenes' controllers. The director enters and leaves them.</summary>
public abstract class BaseOrvaneScene : Component, IOrvaneScene
{
    private static bool _isLoadDirector;
    private static bool _enableFPSAnalytics;
    private static float _frameTimes;

    [Field] public ESceneType sceneType;
    [Field] private Camera? mainCamera;

    /// <summary>The scene opens without the director, and enters itself.</summary>
    [Field] private bool isLauncher;

    private UIPopCommonBlock? Block;

    static BaseOrvaneScene() => SimpleSingletons.Add(Reset);

    public static BaseOrvaneScene? CurrentScene { get; protected set; }

    /// <summary><see cref="ESceneType.Loading"/> while no scene has a controller.</summary>
    public static ESceneType CurrentSceneType => CurrentScene.Alive() ? CurrentScene.sceneType : ESceneType.Loading;

    /// <summary>The lowest frame rate of this scene. Frames that are slow on purpose don't count.</summary>
    public static int MinFPS { get; private set; } = int.MaxValue;

    /// <summary>0 before the first report.</summary>
    public static int AvgFPS => AvgFrameCount == 0 ? 0 : (int)(AvgFrameCount / _frameTimes);

    /// <summary>How many reports the average is made of.</summary>
    public static int AvgFrameCount { get; private set; }

    /// <summary>The platform's services have been started.</summary>
    public static bool IsInitSDK { get; private set; }

    public Camera? MainCamera => mainCamera;

    public ESceneType SceneType => sceneType;

    public virtual void OnEnter()
    {
        isLauncher = false;
        CurrentScene = this;
        CrashlyticsUtility.SetGameLocation(sceneType);
        // Whatever was opened over the loading screen would lie over the scene.
        WindowManager.Instance?.DestroyAllWindow();
        QualityControl.Instance.ReEvaluateQualityLevel();
        EnableFPSAnalytics();
    }

    /// <summary>May come twice, and after the scene has gone.</summary>
    public virtual void OnExit() => DisableFPSAnalytics();

    /// <summary>For scenes that have something to load before they are entered.</summary>
    public virtual void OnPreLoad() { }

    /// <summary>A mini-game covers the scene.</summary>
    public virtual void EnterMiniGame(string gameType) { }

    public virtual void LeaveMiniGame(string gameType) { }

    /// <summary>Makes the interface that stays for the whole run.</summary>
    public static void LoadChiefDirector()
    {
        if (_isLoadDirector)
            return;
        UIChiefDirector.Load();
        _isLoadDirector = true;
    }

    /// <summary>Once a run, whichever scene comes first.</summary>
    public static void InitSDKOrManager()
    {
        if (IsInitSDK)
            return;
        LoadSDKInitialization();
        TouchManager();
        AndroidApplication.Instance.Touch();
        IsInitSDK = true;
    }

    public static void EnableFPSAnalytics()
    {
        if (!_enableFPSAnalytics)
            TamberEventManager.AddListener<FPSReportEvent>(OnFPSReportEvent);
        _enableFPSAnalytics = true;
    }

    public static void DisableFPSAnalytics()
    {
        _enableFPSAnalytics = false;
        (MinFPS, AvgFrameCount, _frameTimes) = (int.MaxValue, 0, 0);
        TamberEventManager.RemoveListener<FPSReportEvent>(OnFPSReportEvent);
    }

    internal static void Reset()
    {
        DisableFPSAnalytics();
        (CurrentScene, IsInitSDK, _isLoadDirector) = (null, false, false);
    }

    protected override void OnCreate()
    {
        var director = OrvaneSceneDirector.Instance;
        director.CurScene = this;
        isLauncher &= !director.SceneIsLoading;
    }

    protected override void OnStart()
    {
        if (isLauncher)
            OnEnter();
    }

    protected override void OnEnable() => this.Listen<BlockUserInput>(OnBlockUserInput);

    protected override void OnFocus(bool focused) => TamberEventManager.Raise(new ApplicationFocusEvent(focused));

    protected override void OnPause(bool paused) => TamberEventManager.Raise(new ApplicationPauseEvent(paused));

    private static void LoadSDKInitialization() => ResourcesAssetHelper.LoadGameObject("SDK/SDKInitialization")?.KeepAcrossScenes();

    private static void TouchManager()
    {
        if (ResourcesAsset.TryLoad<SceneObject>("Notification/NotificationsManager", out var notifications))
            notifications.Instantiate().KeepAcrossScenes();
    }

    private static void OnFPSReportEvent(FPSReportEvent e)
    {
        if (GameLoop.TargetFrameRate < 60)
            return;
        MinFPS = Math.Min(MinFPS, e.FPS);
        _frameTimes += e.FrameTime;
        AvgFrameCount++;
    }

    protected virtual void OnBlockUserInput(BlockUserInput e)
    {
        if (!e.bBlockInput)
        {
            if (Block.Alive())
                Block.Close();
            Block = null;
            return;
        }
        // The scene before may be there still.
        if (CurrentScene != this)
            return;
        if (Block.Alive())
        {
            Block.SetImage(e.bImage);
            return;
        }
        Block = WindowManager.Instance?.LoadPanel<UIPopCommonBlock>(nameof(UIPopCommonBlock));
        Block?.SetImage(e.bImage);
        Block?.Open();
    }
}
