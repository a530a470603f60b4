using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>
/// The lobby: four pages side by side, the navigation below, a shade behind the top bar. Pages change in two steps: a button asks with a
/// <see cref="SwitchToPageEvent"/>, and this class answers with the one that everybody follows.
/// </summary>
public sealed class UILobbyScene : Component
{
    public const int DiscoverPageIndex = 0;
    public const int CategroyPageIndex = 1;
    public const int EventPageIndex = 2;
    public const int MePageIndex = 3;
    public const int OtherPageIndex = 4;

    [Field] private UITopMenuView topMenu = null!;
    [Field] private UINavigationView navigation = null!;
    [Field] private UIMainContentView mainContent = null!;
    [Field] private UIMainView mainView = null!;

    /// <summary>Keeps what scrolls behind the top bar from mixing with it.</summary>
    [Field] private Image? topAlphaImage;

    private readonly Stack<string> subviews = new();

    /// <summary>Outlives the lobby; each new one begins with Discover.</summary>
    public static int CurrentPageIndex { get; internal set; }

    private static bool HasOwnTabs => CurrentPageIndex is DiscoverPageIndex or EventPageIndex;

    /// <summary>Lays the lobby out again, when it starts and when it is shown again.</summary>
    public void RefreshView()
    {
        mainView.Object.LocalPosition = default;
        // Its parts stand on its lower edge.
        navigation.Object.Box.Height = 0;
        if (UIChiefDirector.Instance?.middleCanvas.Root is { } middle)
            foreach (var part in (Component[])[topMenu, navigation])
            {
                part.Object.SetParent(middle);
                part.Object.SetActive(true);
            }
        RefreshBlurImage();
        if (CurrentPageIndex == DiscoverPageIndex)
            DiscoverSessionManager.OnEnterDiscover();
        AnalyticsUtility.UpdatePosterABTestProperty();
    }

    /// <summary>The glass of both bars shows what lies behind it now.</summary>
    public void RefreshBlurImage()
    {
        var behind = UIChiefDirector.Instance?.RTBlur?.BlurRenderTexture;
        topMenu.ShowBehind(behind);
        SetTopBlurStatus(1);
        navigation.ShowBehind(behind);
    }

    /// <summary>Pages with tabs of their own below the top bar bring their own shade.</summary>
    public void SetTopBlurStatus(float lerpRatio)
    {
        if (topAlphaImage.Alive())
            (topAlphaImage.Color, topAlphaImage.Alpha) = HasOwnTabs ? (new Color(0, 0, 0, 0), 0) : (Color.White, 1);
    }

    /// <summary>Both bars lie in another layer. The next lobby may come in the same frame: its badges want their places.</summary>
    public void DestroyMenus()
    {
        topMenu.Object.Destroy();
        navigation.Object.Destroy();
    }

    public void EnableLobbyBlur() => UIChiefDirector.Instance?.EnableLobbyBlur();

    public void DisableLobbyBlur() => UIChiefDirector.Instance?.DisableLobbyBlur();

    public T? LoadPopView<T>(string path, string panelStyle = "") where T : Component
    {
        var view = WindowManager.Instance?.LoadPanel<T>(path, panelStyle);
        if (view is null)
            LogUtil.Error($"UILobbyScene LoadPopView load fail, path : {path}, style : {panelStyle} Typeof : {typeof(T).Name}");
        return view;
    }

    public T? LoadSubview<T>(string path) where T : Component
    {
        var view = SubviewManager.Instance?.LoadPanel<T>(path);
        if (view is null)
            LogUtil.Error($"UILobbyScene LoadSubview load fail, path : {path}, Typeof : {typeof(T).Name}");
        return view;
    }

    protected override void OnCreate()
    {
        CurrentPageIndex = DiscoverPageIndex;
        DiscoverSessionManager.Touch();
    }

    protected override void OnStart() => RefreshView();

    protected override void OnEnable()
    {
        this.Listen<SwitchToPageEvent>(OnSwitchToPage);
        this.Listen<BackToMainEvent>(OnBackToMain);
        this.Listen<CloseAllOverlayViews>(OnCloseAllOverlayViews);
        this.Listen<OpenVIPIntroductionEvent>(OnOpenVIPIntroduction);
        this.Listen<OpenSubViewEvent>(OnOpenSubView);
        this.Listen<RefreshTopBlurStatusEvent>(OnRefreshTopBlurStatus);
        this.Listen<OnSwitchSceneEvent>(OnSwitchScene);
        this.Listen<OpenDiscoverViewMask>(OnOpenDiscoverViewMask);
        EnableLobbyBlur();
    }

    protected override void OnDisable()
    {
        // When the lobby begins anew, the next one stands already and needs the blur.
        if (Scenes.FindFirst<UILobbyScene>() is null)
            DisableLobbyBlur();
        // Both bars lie in another layer and would stay on screen.
        foreach (var part in (Component[])[topMenu, navigation])
            if (part.Alive())
                part.Object.SetActive(false);
    }

    protected override void OnDestroy() => DestroyMenus();

    private void OnSwitchToPage(SwitchToPageEvent request)
    {
        if (!request.trySwitch || request.pageIndex == CurrentPageIndex)
            return;
        mainContent.RefreshPages();
        TamberEventManager.Raise(new SwitchToPageEvent(request.pageIndex, trySwitch: false, request.extra));
        SetTopBlurStatus(1);
        if (request.pageIndex == DiscoverPageIndex)
        {
            DiscoverSessionManager.OnEnterDiscover();
            TamberEventManager.Raise(new ShowLobbyRightBarEvent());
        }
        else
            TamberEventManager.Raise(new HideLobbyRightBarEvent());
    }

    private void OnOpenSubView(OpenSubViewEvent e)
    {
        if (e._bMainOut)
            mainView.Out();
        subviews.Push(subviews.Count.ToString());
    }

    private void OnBackToMain(BackToMainEvent _)
    {
        subviews.TryPop(out var _);
        if (subviews.Count > 0)
            return;
        topMenu.ViewRoot?.SetActive(true);
        topMenu.ChangeToNormalView();
        navigation.Object.SetActive(true);
        mainView.In();
    }

    private static void OnCloseAllOverlayViews(CloseAllOverlayViews _)
    {
        foreach (var view in UIChiefDirector.Instance?.overlay.Root.Children.ToArray() ?? [])
            view.Destroy();
    }

    /// <summary>Over the store, which asks for it.</summary>
    private static void OnOpenVIPIntroduction(OpenVIPIntroductionEvent _) => UISubviewVIPIntroduction.OpenAsPopup(isOverPage: true);

    private void OnRefreshTopBlurStatus(RefreshTopBlurStatusEvent _)
    {
        if (HasOwnTabs)
            SetTopBlurStatus(0);
    }

    private static void OnSwitchScene(OnSwitchSceneEvent e)
    {
        if (e._fromType == ESceneType.Lobby && e._toType != ESceneType.Lobby)
            AurivoxAudioManager.Instance.PostMainBGMStop();
        else if (e._fromType != ESceneType.Lobby && e._toType == ESceneType.Lobby)
            AurivoxAudioManager.Instance.PostMainBGMPlay();
    }

    private void OnOpenDiscoverViewMask(OpenDiscoverViewMask _) => mainContent.DiscoverPage?.OpenMask();
}
