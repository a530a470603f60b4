using Quorvel;
using Quorvel.Scene;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>A row of buttons that a tap brings, and that goes by itself. For stories whose settings ask for it.</summary>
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

    protected override void OnCreate()
    {
        Row.SetActive(false);
        triggerBtn.Clicked.AddListener(() =>
        {
            Row.SetActive(true);
            Stay();
        });
    }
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

    protected override void OnEnable()
    {
        ShowAutoPlay(StoryDirector.Instance.IsAutoPlay);
        this.Listen<AutoPlaySwitchEvent>(OnAutoPlaySwitched);
    }

    private void OnAutoPlay()
    {
        Stay();
        StoryDirector.Instance.SetAutoPlaySwitch(!StoryDirector.Instance.IsAutoPlay);
    }

    /// <summary>The story can switch it, too.</summary>
    private void OnAutoPlaySwitched(AutoPlaySwitchEvent change) => ShowAutoPlay(change.isAutoPlay);

    private void ShowAutoPlay(bool isAutoPlay)
    {
        if (btnAutoPlay.GetInChildren<UITextLocalization>(includeInactive: true) is { } label)
            label.text = isAutoPlay ? STOP : AUTOPLAY;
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
        hangerBtn.Clicked.AddListener(Open<UISubviewUserImage>);
        settingsBtn.Clicked.AddListener(Open<UISubviewSettings>);
    }

    private void Open<T>() where T : UIBaseAnimationView
    {
        Stay();
        WindowManager.Instance?.LoadPage<T>()?.Open();
    }
}
