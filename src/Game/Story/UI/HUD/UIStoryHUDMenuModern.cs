using System.Numerics;
using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>Shows where the reader is, and leads out. Goes by itself after a while; the first tap only brings it back.</summary>
public sealed class UIStoryHUDMenuModern : UIStoryHUDMenu
{
    private const string MENU_STATE = "MenuState", IS_SHOW = "IsShow";
    private const float StandardShape = 1920f / 1080;

    [Field] private List<Button> ButtonList = [];

    /// <summary>Seconds until it hides.</summary>
    [Field] private float REMAIN_ON_SCREEN = 6;

    [Field] private Animator MenuAnim = null!, FeedbackAnim = null!;

    /// <summary>Width that the name leaves free.</summary>
    [Field] private float NameBarSpace;

    /// <summary>A name too long for the view rolls through it.</summary>
    [Field] private UIRect BookNameScrollView = null!;

    [Field] private UITextLocalization StoryName = null!, Chapter = null!;
    [Field] private float NameRoll_StartDelay = 0.2f, NameRoll_EndDelay = 0.2f;

    /// <summary>Canvas pixels a second.</summary>
    [Field] private float NameRoll_Speed = 0.5f;

    /// <summary>A tap doesn't bring the menu back.</summary>
    [Field] private bool IsLock;

    private Routine? hiding;
    private Tween? nameRoll;
    private Vector2 nameHome;
    private bool wasChosenByKey;

    public StoryHUDMenuState MenuState { get; private set; }

    /// <summary>The story's name is in sight.</summary>
    public static bool ShowsTitle { get; private set; }

    private bool IsChosenByKey => Focus.ShowsRing && Focus.Current?.GetInParents<UIStoryHUDMenuModern>() == this;

    public void ChangeMenuState(StoryHUDMenuState state)
    {
        MenuState = state;
        ShowsTitle = state == StoryHUDMenuState.ShowTitle;
        MenuAnim.SetInt(MENU_STATE, (int)state);
        if (state == StoryHUDMenuState.Hide)
            TamberEventManager.Raise(new HideBottomMenuEvent());
        else
            TamberEventManager.Raise(new ShowBottomMenuEvent());
    }

    /// <summary>Enter reads on again.</summary>
    public void HideMenu()
    {
        ChangeMenuState(StoryHUDMenuState.Hide);
        if (IsChosenByKey)
            Focus.Set(null);
    }

    protected override void OnCreate()
    {
        ChangeMenuState(StoryHUDMenuState.ShowTitle);
        ReStartDecrementCounter();
        var director = StoryDirector.Instance;
        if (GameConfigManager.Instance.GetStoryData(director.StoryCode) is not null)
        {
            StoryName.text = "FULLNAME_" + director.StoryCode;
            Chapter.SetParam("CHAPTERCOUNT", director.ChapterIndex.ToString(), refresh: true);
        }
        DisactiveAllButton();
        nameHome = StoryName.TargetText!.Box.AnchoredPosition;
        FitShape();
    }

    protected override void OnEnable()
    {
        Screen.Resized += FitShape;
        this.Listen<HideHUDMenuEvent>(OnHideHUDMenu);
        this.Listen<ShowHUDMenuEvent>(OnShowHUDMenu);
        this.Listen<ActiveHUDMenuEvent>(OnActiveHUDMenu);
        this.Listen<DisactiveHUDMenuEvent>(OnDisactiveHUDMenu);
    }

    /// <summary>
    /// The pencil makes room for the reader's things, which open and close by themselves, for the buttons of auto-play, and for the comments
    /// at the chapter's end.
    /// </summary>
    protected override void OnUpdate()
    {
        FeedbackAnim.SetBool(IS_SHOW, MenuState != StoryHUDMenuState.Hide && !UIBesideTitle.ShowsThings
            && StoryDisplayManager.Instance.UIManager is not { ShowsAutoPlay: true } && !StoryDirector.Instance.IsEnding());
        // Whoever comes to it by key sees where he is.
        if (IsChosenByKey && !wasChosenByKey)
            MenuClick();
        wasChosenByKey = IsChosenByKey;
    }

    protected override void OnDisable()
    {
        Screen.Resized -= FitShape;
        ShowsTitle = false;
        nameRoll?.Kill();
    }

    private void OnHideHUDMenu(HideHUDMenuEvent _) => HideMenu();

    private void OnShowHUDMenu(ShowHUDMenuEvent _) => ReStartDecrementCounter();

    private void OnActiveHUDMenu(ActiveHUDMenuEvent _) => ChangeMenuState(StoryHUDMenuState.ShowHome);

    private void OnDisactiveHUDMenu(DisactiveHUDMenuEvent _)
    {
        HideMenu();
        ReStartDecrementCounter();
    }

    private void ReStartDecrementCounter()
    {
        StopRoutine(hiding);
        hiding = CallLater(REMAIN_ON_SCREEN, HideMenu);
    }

    private void ShowTitle()
    {
        ChangeMenuState(StoryHUDMenuState.ShowTitle);
        ReStartDecrementCounter();
    }

    private void DisactiveAllButton() => ButtonList.ForEach(static button => button.Interactable = false);

    /// <summary>Larger on tall screens.</summary>
    private void FitShape()
    {
        var scale = 1f;
        if (UIChiefDirector.Instance is { } interfaceRoot && interfaceRoot.overlay.SafeRoot.Box.Size is { X: > 0 } safe)
        {
            scale = Math.Max(1, safe.Y / safe.X / StandardShape);
            SetNameBar(safe.X / scale - NameBarSpace);
        }
        MenuAnim.Object.LocalScale = FeedbackAnim.Object.LocalScale = new Vector2(scale);
    }

    private void SetNameBar(float room)
    {
        var name = StoryName.TargetText!;
        var width = Layout.PreferredWidth(name.Box);
        var excess = width - room;
        BookNameScrollView.Width = Math.Min(width, room);
        nameRoll?.Kill();
        name.Box.AnchoredPosition = nameHome;
        if (excess > 0)
            StartNameRoll(excess);
    }

    /// <param name="excess">How much of the name is hidden.</param>
    private void StartNameRoll(float excess) =>
        nameRoll = new Sequence().AppendInterval(NameRoll_StartDelay)
            .Append(StoryName.TargetText!.Box.AnchorXTo(nameHome.X - excess, excess / NameRoll_Speed).Ease(Ease.Linear))
            .AppendInterval(NameRoll_EndDelay).Loop();

    /// <summary>The reader wants the menu.</summary>
    public void MenuClick()
    {
        if (!IsLock && MenuState != StoryHUDMenuState.ShowTitle)
            ShowTitle();
    }

    // Bound in the template.

    private void ActiveAllButton() => ButtonList.ForEach(static button => button.Interactable = true);

    private void TryOpenMenuView() => MenuClick();

    private void OnClickBackBtn()
    {
        StopRoutine(hiding);
        if (MenuState != StoryHUDMenuState.ShowTitle)
        {
            ShowTitle();
            return;
        }
        HideMenu();
        AnalyticsData.ResetStorySession();
        StoryDirector.Instance.SwitchSceneFromStory(ESceneType.Lobby, withLoadingView: false);
    }

    private void OnFeedbackBtn() => WindowManager.Instance?.LoadPanel<UIOrvaneAnimView>("UIPopCommonFeedback")?.Open();
}
