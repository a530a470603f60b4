using Quorvel.UI;

namespace Quorvel.Scene;

/// <summary>Base of the scenes' controllers. The director enters and leaves them.</summary>
public abstract class BaseOrvaneScene : Component, IOrvaneScene
{
    private static bool _isLoadDirector;

    [Field] public ESceneType sceneType;
    [Field] private Camera? mainCamera;

    /// <summary>The scene opens without the director, and enters itself.</summary>
    [Field] private bool isLauncher;

    private UIPopCommonBlock? Block;

    public static BaseOrvaneScene? CurrentScene { get; protected set; }

    /// <summary><see cref="ESceneType.Loading"/> while no scene has a controller.</summary>
    public static ESceneType CurrentSceneType => CurrentScene.Alive() ? CurrentScene.sceneType : ESceneType.Loading;

    /// <summary>The platform's services have been started.</summary>
    public static bool IsInitSDK { get; private set; }

    public Camera? MainCamera => mainCamera;

    public ESceneType SceneType => sceneType;

    public virtual void OnEnter()
    {
        isLauncher = false;
        CurrentScene = this;
        WindowManager.Instance?.ClearAllWindow();
    }

    /// <summary>May come twice, and after the scene has gone.</summary>
    public virtual void OnExit() { }

    /// <summary>Makes the interface that stays for the whole run.</summary>
    public static void LoadChiefDirector()
    {
        if (_isLoadDirector)
            return;
        UIChiefDirector.Load();
        _isLoadDirector = true;
    }

    public static void InitSDKOrManager() => IsInitSDK = true;

    internal static void Reset() => (CurrentScene, IsInitSDK, _isLoadDirector) = (null, false, false);

    protected override void OnCreate() => OrvaneSceneDirector.Instance.CurScene = this;

    protected override void OnStart()
    {
        if (isLauncher)
            OnEnter();
    }

    protected override void OnEnable() => TamberEventManager.AddListener<BlockUserInput>(OnBlockUserInput);

    protected override void OnDisable() => TamberEventManager.RemoveListener<BlockUserInput>(OnBlockUserInput);

    protected override void OnFocus(bool focused) => TamberEventManager.Raise(new ApplicationFocusEvent(focused));

    protected override void OnPause(bool paused) => TamberEventManager.Raise(new ApplicationPauseEvent(paused));

    protected virtual void OnBlockUserInput(BlockUserInput e)
    {
        if (!e.bBlockInput)
        {
            if (Block.Alive())
                Block.Close();
            Block = null;
            return;
        }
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
