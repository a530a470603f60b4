using System.Numerics;

namespace Quorvel.UI;

/// <summary>Shows or removes the mask over the lobby.</summary>
public sealed class OpenMaskViewEvent(bool open) : TamberGameEvent
{
    public bool _open = open;
}

/// <summary>The persistent root of the interface with its five layers. It loads the large screens into them.</summary>
public sealed class UIChiefDirector : RuntimeSingleton<UIChiefDirector>
{
    private const string directorPath = "UIPreLoad/UIChiefDirector";

    [Field] public UICanvasDirector bottomCanvas = null!;
    [Field] public UICanvasDirector middleCanvas = null!;
    [Field] public UIOverlayDirector storyMiddleUILayer = null!;

    /// <summary>The parent of views and widgets made outside the window managers.</summary>
    [Field] public UIOverlayDirector overlay = null!;

    [Field] public UIFullScreenDirector fullScreenOverlay = null!;
    [Field] private Camera? _uiCamera;
    [Field] private RenderTextureBlur? _rtBlurCom;

    private SceneObject? mask;

    public Camera? UICamera => _uiCamera;

    /// <summary>Off until somebody needs glass.</summary>
    public RenderTextureBlur? RTBlur => _rtBlurCom;

    /// <summary>The lobby's bars are glass; nobody else pays for it.</summary>
    public void EnableLobbyBlur() => SwitchBlur(true);

    public void DisableLobbyBlur() => SwitchBlur(false);

    public SceneObject StoryMiddleUISafeRoot => storyMiddleUILayer.SafeRoot;

    /// <summary>Once a run; later calls find it there.</summary>
    public static void Load()
    {
        if (HasInstance() || ResourcesAssetHelper.LoadGameObject(directorPath) is not { } root)
            return;
        root.LocalPosition = Vector3.Zero;
        root.LocalScale = Vector2.One;
    }

    public SceneObject? LoadLobbyScene() => Load("UI/{0}/UILobbyScene", "UILobbyScene", bottomCanvas.Root);

    /// <summary>The folder too: the lobby loads the bar anew when a theme changes it.</summary>
    public (SceneObject? Bar, string Folder) LoadTopBar() =>
        (Load("UI/{0}/Prefab/TopBar", "TopBar", overlay.SafeRoot), UIStyleManager.Instance.GetUIFolderName("TopBar"));

    public SceneObject? LoadLobbyRightBar() => ResourcesAssetHelper.LoadGameObject("UI/Widgets/Lobby/LobbyRightBar", overlay.SafeRoot);

    public SceneObject? LoadStoryTopBar() => ResourcesAssetHelper.LoadGameObject("UI/Widgets/Lobby/StoryTopBar", overlay.SafeRoot);

    public SceneObject? LoadLoadingScene() => ResourcesAssetHelper.LoadGameObject("UIPreLoad/UILoadingScene", bottomCanvas.Root);

    public SceneObject? LoadStoryScene() => Load("UI/{0}/UIStoryScene", "UIStoryScene", overlay.SafeRoot);

    public SceneObject? LoadMiniGameMain() => ResourcesAssetHelper.LoadGameObject("MiniGame/Common/MiniGameMain", overlay.Root);

    /// <summary>A height of the overlay layer in the units of the bottom one.</summary>
    public float GetConversionScale(float topBarHeight) =>
        topBarHeight / overlay.CanvasTrans.LocalScale.X * bottomCanvas.CanvasTrans.LocalScale.X;

    protected override void OnEnable() => this.Listen<OpenMaskViewEvent>(OnOpenMaskView);

    private static SceneObject? Load(string pattern, string uiName, SceneObject parent) =>
        ResourcesAssetHelper.LoadGameObject(string.Format(pattern, UIStyleManager.Instance.GetUIFolderName(uiName)), parent);

    private void SwitchBlur(bool isOn)
    {
        if (_rtBlurCom.Alive())
            _rtBlurCom.Enabled = isOn;
    }

    private void OnOpenMaskView(OpenMaskViewEvent e)
    {
        if (!e._open)
        {
            mask.Destroy();
            mask = null;
            return;
        }
        if (!mask.Alive())
            mask = ResourcesAssetHelper.LoadGameObject("UI/Widgets/Lobby/Mask", StoryMiddleUISafeRoot);
        mask?.SetActive(true);
        mask?.SetAsLastSibling();
    }
}
