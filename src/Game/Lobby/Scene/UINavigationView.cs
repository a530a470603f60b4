using Quorvel.RedpointSystem;

namespace Quorvel.UI;

/// <summary>The buttons below the lobby: the first leads to the first page, and so on.</summary>
public sealed class UINavigationView : Component
{
    /// <summary>Covers the display's cut-out below.</summary>
    [Field] private SceneObject nonSafeArea = null!;

    [Field] private List<UINavigationItem> navigationItems = [];
    [Field] private Glass? bottomBlurImage;

    /// <summary>What a button does.</summary>
    public Action TrySwitchToPage(int pageIndex)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(pageIndex);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(pageIndex, UILobbyScene.OtherPageIndex);
        return () => TamberEventManager.Raise(new SwitchToPageEvent(pageIndex));
    }

    public void EnableBlurImage() => FrostedBar.Switch(bottomBlurImage, true);

    public void DisableBlurImage() => FrostedBar.Switch(bottomBlurImage, false);

    /// <param name="blurred">A copy of the screen.</param>
    public void ShowBehind(Texture? blurred) => FrostedBar.ShowBehind(bottomBlurImage, blurred);

    protected override void OnCreate()
    {
        for (var i = 0; i < navigationItems.Count; i++)
            navigationItems[i].AddButtonListener(TrySwitchToPage(i));
    }

    protected override void OnStart()
    {
        if (UIChiefDirector.Instance is { } director)
            nonSafeArea.Box.Height = director.bottomCanvas.BottomCutout.Height;
        Focus(UILobbyScene.DiscoverPageIndex);
        Layout.RebuildNow(Object);
    }

    protected override void OnEnable() => this.Listen<SwitchToPageEvent>(OnSwitchToPage);

    private void OnSwitchToPage(SwitchToPageEvent change)
    {
        if (!change.trySwitch)
            Focus(change.pageIndex);
    }

    private void Focus(int pageIndex)
    {
        for (var i = 0; i < navigationItems.Count; i++)
            if (i == pageIndex)
                navigationItems[i].ChangeToFocused();
            else
                navigationItems[i].ChangeToUnfocused();
    }
}

/// <summary>One button of the navigation, with a badge for what waits on its page.</summary>
public sealed class UINavigationItem : Component
{
    private const string IsChoose = "IsChoose";

    [Field] private Button button = null!;
    [Field] private Animator animator = null!;
    [Field] private SceneObject RedpointObj = null!;
    [Field] private bool HasRedpoint;
    [Field] private RedpointType RedpointType;

    public void SetFocused() => animator.SetBool(IsChoose, true);

    public void SetUnfocused() => animator.SetBool(IsChoose, false);

    public void ChangeToFocused() => SetFocused();

    public void ChangeToUnfocused() => SetUnfocused();

    public void AddButtonListener(Action action) => button.Clicked.AddListener(action);

    protected override void OnCreate()
    {
        SetUnfocused();
        RedpointObj.SetActive(false);
    }

    protected override void OnStart()
    {
        if (HasRedpoint)
            RedpointManager.Instance.RegisterRedpoint(RedpointType, new RedpointCell(RedpointObj, null));
    }

    protected override void OnDestroy() => button.Clicked.RemoveAllListeners();
}
