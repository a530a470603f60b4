using Quorvel;

/// <summary>What stands on the story screen beside the story: menus, progress, the hand that invites to tap.</summary>
public class StoryHUDManager
{
    private const string STORY_MENU_VIEW = "StoryMenuView";
    private const string BOTTOM_MENU = "UI/Widgets/BottomMenu/BottomMenu";
    private const string STORY_RIGHT_MENU_VIEW = "StoryRightMenu";
    private const string TOP_MENU = "StoryTopMenu", SIDE_MENU = "StorySideMenu";
    private const string HANDTAP = "UIHandTap";
    private const string PROGRESS_BAR = "UIStoryInGameProgressBar";
    private const float ProgressSeconds = 0.1f;

    private UIStoryInGameProgressBar? progressBar;
    private UIStoryHUDMenu? uiStoryMenuView;
    private UIStoryClassicMenu? topMenu, sideMenu;
    private UIHandTap? handTap;

    /// <summary>Null without a story screen.</summary>
    public UIStoryRightMenu? StoryRightMenu { get; private set; }

    /// <summary>Null in stories that collect nothing.</summary>
    public UIStoryBottomMenu? StoryBottomMenu { get; private set; }

    private static string Theme => StoryDisplayManager.Instance.UIManager.Theme.ToString()!;

    public void Init()
    {
        TamberEventManager.AddListener<ResumeHandTapEvent>(OnResumeHandTapEvent);
        TamberEventManager.AddListener<PauseHandTapEvent>(OnPauseHandTapEvent);
        InitStoryMenuView();
        InitHandTap();
        InitInGameProgressBar();
    }

    public void SetProgressBarMaxValue(int maxValue)
    {
        if (progressBar.Alive())
            progressBar.MaxValue = maxValue;
    }

    public void SetProgress(int progress)
    {
        if (progressBar is { } bar && bar.Alive())
            Tween.Float(() => bar.Value, value => bar.Value = value, progress, ProgressSeconds).For(bar);
    }

    /// <summary>The story screen is left.</summary>
    public void RemoveListener()
    {
        TamberEventManager.RemoveListener<ResumeHandTapEvent>(OnResumeHandTapEvent);
        TamberEventManager.RemoveListener<PauseHandTapEvent>(OnPauseHandTapEvent);
    }

    private void InitStoryMenuView()
    {
        if (uiStoryMenuView.Alive() || topMenu.Alive())
            return;
        if (StoryDirector.Instance.StoryConfig is { ClassicMenus: true })
        {
            topMenu = Load(topMenu, ResourcesRoute.UIWidget(Theme, TOP_MENU), UIStoryScene.UITopMenu);
            sideMenu = Load(sideMenu, ResourcesRoute.UIWidget(Theme, SIDE_MENU), UIStoryScene.UISideMenu);
        }
        else
        {
            uiStoryMenuView = Load(uiStoryMenuView, ResourcesRoute.UIWidget(Theme, STORY_MENU_VIEW), UIStoryScene.UITopMenu);
            if (uiStoryMenuView is { } menu)
                menu.Object.Name += $"_{StoryDirector.Instance.StoryCode}_{StoryDirector.Instance.ChapterIndex}";
        }
        if (StoryDirector.Instance.StoryConfig is { ShowBottomMenu: true })
        {
            StoryBottomMenu = Load(StoryBottomMenu, BOTTOM_MENU, UIStoryScene.UITopMenu);
            StoryBottomMenu?.InitView();
        }
        StoryRightMenu = Load(StoryRightMenu, ResourcesRoute.UIWidget(Theme, STORY_RIGHT_MENU_VIEW), UIStoryScene.UITopMenu);
        StoryRightMenu?.InitView();
    }

    private void InitHandTap() => handTap = Load(handTap, ResourcesRoute.UIWidget(HANDTAP), UIStoryScene.UIOverlay);

    private void InitInGameProgressBar() => progressBar = Load(progressBar, ResourcesRoute.UIWidget(PROGRESS_BAR), UIStoryScene.UIOverlay);

    private void OnResumeHandTapEvent(ResumeHandTapEvent _)
    {
        InitHandTap();
        handTap?.Resume();
    }

    private void OnPauseHandTapEvent(PauseHandTapEvent _)
    {
        InitHandTap();
        handTap?.Pause();
    }

    /// <summary>Once for each story screen.</summary>
    private static T? Load<T>(T? known, string path, SceneObject? parent) where T : Component
    {
        if (known.Alive())
            return known;
        return parent.Alive() ? ResourcesAsset.Load<T>(path)?.Instantiate(parent) : null;
    }
}
