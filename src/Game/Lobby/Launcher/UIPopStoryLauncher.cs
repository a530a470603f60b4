using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>
/// A story's own page, and the usual way into it. Play asks for whatever stands in the way: a newer game, the part before, an advert, a ticket.
/// </summary>
public sealed partial class UIPopStoryLauncher : UIOrvaneAnimView
{
    private const float AdultContentWarningDuration = 10, inAnimTime = 0.42f;
    private const string IN_ANIM_NAME = "in", TopRightBar_In_Anim = "TopRightBar_in", TopRightBar_Out_Anim = "TopRightBar_out";

    private static readonly Wait countdownInterval = Wait.Seconds(1);

    [Field] private List<StoryLabel> labellist = [];
    [Field] private SceneObject? KeyFreeTips;
    [Field] private TicketPrice? ticketPrice;
    [Field] private UITextLocalization titleTxt = null!, informationTxt = null!, introductionTxt = null!, TagTxt = null!, descriptionTxt = null!, btnPlayText = null!;
    [Field] private UITextLocalization? KeyFreeTime;
    [Field] private Button btnPlay = null!, btnRestart = null!;
    [Field] private Button? btnRestartLastChapter;
    [Field] private Image cover = null!;
    [Field] private ChapterSteps? progress;
    [Field] private StorySheet Sheet = null!;
    [Field] private Animator? TopBarAnim;
    [Field] private UIStoryLauncherSeries Series = null!;
    [Field] private UILanguageButton languageButton = null!;

    [Field] private UIVIPButton VIPButton = null!;
    [Field] private UIDayPassButton DayPassButton = null!;

    /// <summary>Not there while the story needs no pass.</summary>
    [Field] private SceneObject DayPassCircleBtn = null!;

    /// <summary>Marks stories for adults; a tap on it shows the warning again.</summary>
    [Field] private SceneObject? AdultContent;

    [Field] private UIWarningPlane? AdultContentWarning;

    private UIBookImageLoader? coverLoader;
    private Routine? countDown;
    private string storyCode = "";
    private int curChapterIndex = 1;
    private bool _inLoading, isClosing, HasCountDown;

    public EnterStorySource EnterSource { get; private set; }

    public StoryEnterAnalyticsContext EnterAnalyticsContext { get; private set; } = StoryEnterAnalyticsContext.Empty;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <param name="bookBlurPoster">The flown cover: it stays until the poster is there.</param>
    public void InitView(string code, SceneObject? bookBlurPoster, EnterStorySource source, StoryEnterAnalyticsContext? analyticsContext)
    {
        (storyCode, EnterSource) = (code, source);
        EnterAnalyticsContext = (analyticsContext ?? StoryEnterAnalyticsContext.Empty) with { SessionId = DiscoverSessionManager.StartSessionIfNeeded() };
        if (!bookBlurPoster.Alive())
            return;
        BookBlurPoster?.Destroy();
        bookBlurPoster.Get<Canvas>()?.Destroy();
        bookBlurPoster.SetParent(posterRoot);
        bookBlurPoster.GetOrAdd<UIPosterAdapt>();
        BookBlurPoster = bookBlurPoster;
    }

    /// <summary>Over whatever is open.</summary>
    public override void Open() => OpenWith(Manager, overlap: true);

    public override void Show()
    {
        base.Show();
        AnalyticsUtility.ClickStory(storyCode, GetAnalyticsChapterIndex(), EnterSource, EnterAnalyticsContext);
        ShowView();
    }

    public override void Close()
    {
        // A ticket is being paid: the story opens in a moment.
        if (_inLoading)
            return;
        isClosing = true;
        HasCountDown = false;
        StopAllRoutines();
        if (download is null)
            AurivoxAudioManager.Instance.PostStoryThemeBGMStop(storyCode);
        // It has stopped for the part before, also while this one's music is still on its way.
        if (BaseOrvaneScene.CurrentSceneType == ESceneType.Lobby)
            AurivoxAudioManager.Instance.PostMainBGMPlay();
        UITipCache.Instance.CloseCurrentTip();
        Sheet.HideMask();
        TamberEventManager.Raise(new RefreshDiscoverPageViewEvent());
        base.Close();
        if (AdultContentWarning.Alive())
            AdultContentWarning.Close();
        UITopBar.IsInStoryLauncher = false;
        TamberEventManager.Raise(new ShowTopBarEvent());
        TamberEventManager.Raise(new ActiveStateTypeEvent(Item.Diamond));
        TamberEventManager.Raise(new ActiveStateTypeEvent(Item.Coin));
    }

    public override void PostClose()
    {
        if (download is null)
            AurivoxAudioManager.Instance.UnloadStoryThemeBanks(storyCode);
        base.PostClose();
    }

    /// <summary>Turns to another story in place.</summary>
    public void JumpView(string code)
    {
        if (download is null)
            StopTheme();
        StopAllRoutines();
        StopDownload();
        // The music of the story before has ended: whoever turns back to that story at once hears it anew.
        posterStoryCode = "";
        InitView(code, PosterFly.MakeFullScreen(code), EnterStorySource.story_launcher, null);
        ShowView();
    }

    /// <summary>The tags as a text with a parameter for each.</summary>
    public static string GetTagString(IReadOnlyList<string>? tags, out Dictionary<string, string> dictParams) =>
        UICategoryBookCell.GetTagString(tags, out dictParams, logTag: nameof(UIPopStoryLauncher));

    /// <summary>Everything that depends on the catalogue and on the player's place.</summary>
    public void RefreshViewInfo()
    {
        var catalogue = GameConfigManager.Instance;
        if (catalogue.GetStoryData(storyCode) is not { } story)
            return;
        var brief = Player.GetStoryBrief(storyCode);
        var available = catalogue.GetStoryAvailableChapterLength(storyCode);
        var listed = story.Chapters?.Length ?? 0;
        var isKeyFree = ActivitiesManager.Instance.IsInKeyFreeActivity(storyCode);
        foreach (var label in labellist)
            label.LabelObject.SetActive(label.LabelType switch
            {
                StoryLabelType.Finished => !story.Updating,
                StoryLabelType.Updating => story.Updating,
                _ => story.AdultContent,
            });
        titleTxt.text = "FULLNAME_" + story.Code;
        descriptionTxt.text = "DESC_" + story.Code;
        curChapterIndex = brief?.CurChapterIndex ?? 1;
        var shown = LobbyStories.ChapterOf(storyCode);
        btnRestart.Interactable = languageButton.Interactable = available > 0;
        btnRestart.Object.SetActive(Player.CanRestartBook(storyCode));
        introductionTxt.text = $"ChapterDesc_{storyCode}_{shown}";

        var isOver = curChapterIndex > listed;
        btnPlay.Interactable = !isOver && curChapterIndex <= available;
        btnPlayText.text = isOver ? story.Updating ? "STORY_INFO_COMINGSOONBTN" : "STORY_INFO_COMPLETEBTN"
            : curChapterIndex > available ? "STORY_INFO_COMINGSOONBTN"
            : isKeyFree ? "STORY_INFO_FREE_TO_PLAY"
            : brief?.ChapterLineCounts.GetValueOrDefault(curChapterIndex) > 0 ? "STORY_INFO_RESUMEBTN" : "STORY_INFO_PLAYBTN";
        ticketPrice?.Show(storyCode);
        var total = story.TotalChapterCount >= 1 ? story.TotalChapterCount : listed;
        informationTxt.SetParam("CurChapter", (isOver ? listed : shown).ToString());
        informationTxt.SetParam("TotalChapter", total.ToString(), refresh: true);
        UICategoryBookCell.ShowTags(TagTxt, GetTagString(story.Tags, out var parameters), parameters);
        progress?.Object.SetActive(brief is not null && total > 0);
        progress?.Show(storyCode);

        DayPassCircleBtn.SetActive(!isKeyFree);
        KeyFreeTips?.SetActive(isKeyFree);
        HasCountDown = isKeyFree;
        RefreshCountDown();
        Series.InitSeries(story.Series?.Id is { Length: > 0 } series ? catalogue.GetStoriesInSeries(series) : null, storyCode);
        languageButton.Init(storyCode, shown);
        Sheet.Fit();
    }

    public int GetAnalyticsChapterIndex() => Player.GetStoryBrief(storyCode)?.CurChapterIndex ?? 1;

    public void OnClickPlayStory()
    {
        if (VersionConfigUtility.TryUpdateAppByChapter(storyCode, curChapterIndex))
            return;
        if (GameConfigManager.Instance.IsNeedPreviousStory(storyCode))
        {
            UIPopCommonWarningMin.CreateView("NEED_PREVIOUS_STORY_CONTENT", "NEED_PREVIOUS_STORY_TITLE", "NEED_PREVIOUS_STORY_BTN", "", bSingleButton: true)?.Open();
            return;
        }
        btnPlay.Interactable = false;
        var advert = MonetizationInterstitial.Create(EPlacement.EnterStory);
        advert.OnVideoClosedEvent += TryEnterStory;
        advert.OnVideoFailedEvent += TryEnterStory;
        advert.ClickAd();
    }

    /// <summary>As the player asked before the page opened. An offer that comes now takes the top bar, which the page hides when it starts.</summary>
    public void GoOn() => Tweens.Call(0, () =>
    {
        if (btnPlay.Interactable)
            OnClickPlayStory();
        else
            OnClickRestart();
    }).OwnedBy(this);

    public void OnClickRestart()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopRestart>(nameof(UIPopRestart)) is not { } view)
            return;
        view.SetStoryInfo(storyCode, curChapterIndex);
        view.Open();
    }

    public void OnClickLanguage()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopStoryChangeLanguage>("UIPopStoryChangeLanguageV2") is not { } view)
            return;
        view.SetStoryInfo(storyCode, curChapterIndex);
        view.Open();
    }

    public void OnAdultContentBtn()
    {
        if (AdultContentWarning.Alive())
            AdultContentWarning.Open();
    }

    /// <summary>Only the tickets stay in the top bar.</summary>
    public void OnSingleStatus()
    {
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Diamond));
        TamberEventManager.Raise(new DisactiveStateTypeEvent(Item.Coin));
    }

    /// <summary>For developers; players' templates have no button for it.</summary>
    public void CheatRestartLastChapter() => curChapterIndex = StoryDirector.Instance.SDM.RestartLastChapter(storyCode, isSave: true);

    protected override void OnCreate()
    {
        base.OnCreate();
        btnPlay.Clicked.AddListener(OnClickPlayStory);
        btnLike.Clicked.AddListener(OnClickLike);
        btnRestart.Clicked.AddListener(OnClickRestart);
        btnRestartLastChapter?.Clicked.AddListener(CheatRestartLastChapter);
        UITopBar.IsInStoryLauncher = true;
    }

    protected override void OnStart()
    {
        TamberEventManager.Raise(new HideTopBarEvent(isInStoryLauncher: true));
        if (AdultContentWarning.Alive())
            AdultContentWarning.Init();
    }

    protected override void OnEnable()
    {
        this.Listen<RefreshStoryLauncherViewEvent>(OnRefresh);
        this.Listen<ShowLauncherTopRightBarEvent>(OnShowTopRightBar);
        this.Listen<HideLauncherTopRightBarEvent>(OnHideTopRightBar);
        this.Listen<UpdateStoryLaunchCommentEvent>(OnUpdateComment);
        this.Listen<JumpStoryLauncherViewEvent>(OnJump);
    }

    protected override void OnLateUpdate() => coverLoader?.Display();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        UITopBar.IsInStoryLauncher = false;
        TamberEventManager.Raise(new ActiveLogoEvent());
        TamberEventManager.Raise(new ShowTopBarEvent());
        StopDownload();
        TamberEventManager.Raise(new ResumeDetailListEvent());
    }

    private void ShowView()
    {
        Sheet.ClearMask();
        RefreshViewInfo();
        VIPButton.InitVIPButton();
        DayPassButton.InitDayPassButton(storyCode);
        animator?.Play(IN_ANIM_NAME);
        coverLoader ??= new UIBookImageLoader(cover);
        coverLoader.StoryCode = storyCode;
        coverLoader.TryDownloadSprite();
        UserDataManager.Instance.AddViewBookHistory(storyCode, true);
        StartRoutine(ShowPoster(storyCode));
        ShowAdultWarning(GameConfigManager.Instance.GetStoryData(storyCode)?.AdultContent == true);
        RequestSummary();
    }

    private void ShowAdultWarning(bool isForAdults)
    {
        AdultContent?.SetActive(isForAdults);
        if (!AdultContentWarning.Alive())
            return;
        // The part before may have been for adults.
        AdultContentWarning.Close();
        var story = storyCode;
        if (isForAdults)
            RecordTween(Tweens.Call(inAnimTime, () =>
            {
                if (story == storyCode)
                    AdultContentWarning.OpenWithDuration(AdultContentWarningDuration);
            }).OwnedBy(this));
    }

    private void RefreshCountDown()
    {
        countDown?.Stop();
        if (!HasCountDown)
            return;
        if (KeyFreeTime.Alive())
            ActivitiesManager.Instance.SetKeyFreeLeftDayString(KeyFreeTime, true);
        if (Object.ActiveInHierarchy)
            countDown = StartRoutine(Count());

        IEnumerator Count()
        {
            yield return countdownInterval;
            if (ActivitiesManager.Instance.GetKeyFreeLeftTime() <= 0)
                RefreshViewInfo();
            else
                RefreshCountDown();
        }
    }

    private void TryEnterStory()
    {
        // The player may have turned back while the advert was looked for.
        if (!this.Alive() || isClosing)
            return;
        if (Player.IsPayTicket(storyCode, curChapterIndex))
        {
            EnterStory();
            return;
        }
        _inLoading = true;
        if (Player.IsDonotNeedKey(storyCode))
            Pay();
        else if (!Player.HasTickets(1))
        {
            (_inLoading, btnPlay.Interactable) = (false, true);
            OpenOffer();
        }
        else
            Player.CostTicket(1, true, _ => Pay(), () =>
            {
                if (!this.Alive())
                    return;
                (_inLoading, btnPlay.Interactable) = (false, true);
                // As long as the balance is there it was the way to the server that failed.
                if (Player.HasTickets(1))
                    UIPopCommonWarningMin.AboutNetwork()?.Open();
                else
                    OpenOffer();
            }, ItemUseSource.use_main_chapter);

        void Pay()
        {
            Player.SetTicketChecked(storyCode, curChapterIndex, true);
            // Entering saves, too, but the player may have turned back.
            Player.SaveLocal();
            _inLoading = false;
            if (this.Alive())
                EnterStory();
        }
    }

    private void OpenOffer()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket)) is not { } offer)
            return;
        offer.StoryCode = storyCode;
        offer.ShowTicket();
        offer.Open();
    }

    private void EnterStory()
    {
        AnalyticsData.SetStorySessionID(storyCode);
        WindowManager.Instance?.ClearAllWindow();
        AnalyticsUtility.ClickStoryDetail(storyCode, GetAnalyticsChapterIndex(), EnterSource, EnterAnalyticsContext);
        TamberEventManager.Raise(new UpdateStatusCount(Item.Ticket));
        TamberEventManager.Raise(new OpenDiscoverViewMask());
        TamberEventManager.Raise(new CloseDetailListEvent());
        TamberEventManager.Raise(new CloseSearchBookEvent());
        StopDownload();
        StopTheme();
        PostClose();
        OrvaneSceneDirector.Instance.SwitchToStory(storyCode, EnterSource, EnterAnalyticsContext);
    }

    private void OnRefresh(RefreshStoryLauncherViewEvent _)
    {
        RefreshViewInfo();
        TamberEventManager.Raise(new HideTopBarEvent(isInStoryLauncher: true));
    }

    private void OnShowTopRightBar(ShowLauncherTopRightBarEvent _) => TopBarAnim?.Play(TopRightBar_In_Anim);

    private void OnHideTopRightBar(HideLauncherTopRightBarEvent _) => TopBarAnim?.Play(TopRightBar_Out_Anim);

    private void OnUpdateComment(UpdateStoryLaunchCommentEvent _) => ShowSummary(PlayerCommentsManager.Instance.GetSummary(storyCode));

    private void OnJump(JumpStoryLauncherViewEvent e) => JumpView(e.Code);
}
