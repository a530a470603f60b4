namespace Quorvel.UI;

/// <summary>What lies behind the lobby's top bar.</summary>
public sealed class UITopMenuView : Component
{
    [Field] private Glass? _TopBG;
    [Field] private SceneObject? viewRoot;

    /// <summary>Covers the display's cut-out above.</summary>
    [Field] private SceneObject? nonSafeArea;

    public SceneObject? ViewRoot => viewRoot;

    public void EnableBlurImage() => FrostedBar.Switch(_TopBG, true);

    public void DisableBlurImage() => FrostedBar.Switch(_TopBG, false);

    /// <param name="blurred">A copy of the screen.</param>
    public void ShowBehind(Texture? blurred) => FrostedBar.ShowBehind(_TopBG, blurred);

    public void ChangeToNormalView() { }

    public void ChangeToSubview(string titleID) { }

    public void ChangeToFullView(string titleID) { }

    protected override void OnStart() => UITopMenuSubview.CoverCutout(this, nonSafeArea);
}

/// <summary>The strip above a page that covers the lobby, with the way back.</summary>
public sealed class UITopMenuSubview : Component
{
    [Field] private SceneObject? nonSafeArea;
    [Field] private Image? viewBg;
    [Field] private Color subViewColor = Color.White;

    public void TryCloseCurrentSubview() => TamberEventManager.Raise(new BackToMainEvent());

    public void ChangeToNormalView()
    {
        if (viewBg.Alive())
            viewBg.Color = subViewColor;
    }

    public void ChangeToFullView(string titleID) { }

    protected override void OnCreate() => ChangeToNormalView();

    protected override void OnStart() => CoverCutout(this, nonSafeArea);

    internal static void CoverCutout(Component menu, SceneObject? strip)
    {
        if (strip is not null && UIChiefDirector.Instance is { } director)
            strip.Box.Height = director.bottomCanvas.TopCutout.Height;
        Layout.RebuildNow(menu.Object);
    }
}
