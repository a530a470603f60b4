using Quorvel.Scene;
using Quorvel.UserData;

/// <summary>A row of buttons that a tap brings, and that goes by itself. For themes without the menu of today's.</summary>
public abstract class UIStoryClassicMenu : Component
{
    /// <summary>Seconds after the last tap.</summary>
    private const float REMAIN_ON_SCREEN = 2;

    [Field] private Button triggerBtn = null!;

    protected abstract SceneObject Row { get; }

    protected void Stay()
    {
        StopAllRoutines();
        CallLater(REMAIN_ON_SCREEN, () => Row.SetActive(false));
    }

    protected override void OnCreate() => triggerBtn.Clicked.AddListener(() =>
    {
        Row.SetActive(true);
        Stay();
    });
}

public sealed class UIStoryTopMenu : UIStoryClassicMenu
{
    private const string AUTOPLAY = "AutoPlay", STOP = "Stop";

    [Field] private SceneObject topMenuBtns = null!;
    [Field] private Button btnAutoPlay = null!, btnBack = null!;

    protected override SceneObject Row => topMenuBtns;

    protected override void OnCreate()
    {
        base.OnCreate();
        btnAutoPlay.Clicked.AddListener(OnAutoPlay);
        btnBack.Clicked.AddListener(OnBack);
    }

    private void OnAutoPlay()
    {
        Stay();
        if (btnAutoPlay.GetInChildren<Label>() is { } label)
            label.Text = label.Text == STOP ? AUTOPLAY : STOP;
    }

    private void OnBack()
    {
        StopAllRoutines();
        Row.SetActive(false);
        AnalyticsData.ResetStorySession();
        PlayerDataManager.Instance.Save();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Lobby, withLoadingView: false);
    }
}

public sealed class UIStorySideMenu : UIStoryClassicMenu
{
    [Field] private SceneObject sideMenuBtns = null!;
    [Field] private Button hangerBtn = null!, settingsBtn = null!;

    protected override SceneObject Row => sideMenuBtns;

    protected override void OnCreate()
    {
        base.OnCreate();
        hangerBtn.Clicked.AddListener(Stay);
        settingsBtn.Clicked.AddListener(Stay);
    }
}
