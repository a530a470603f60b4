using Quorvel;
using Quorvel.Config.Remote;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>A tap closes it; the last one leads to the stories or into the next chapter.</summary>
public abstract class UICompleteViewModern : UICompleteViewBase
{
    /// <summary>Whoever turns pages quickly sees at least what has ended.</summary>
    private const float SecondsWithoutTaps = 1;

    [Field] private Button homeBtn = null!, nextBtn = null!;
    [Field] private UITextLocalization nextBtnTxt = null!;

    /// <summary>On the way into the next chapter.</summary>
    [Field] private TicketPrice ticketPrice = null!;

    /// <summary>To what other readers say, on the last view.</summary>
    [Field] private Button commentBtn = null!;

    /// <summary>Covers the screen.</summary>
    [Field] private Button maskBtn = null!;

    /// <summary>Invites to tap.</summary>
    [Field] private UITextLocalization bottomText = null!;

    [Field] private Animator? Anim;

    /// <summary>The chapter was the last one of a story that doesn't go on.</summary>
    protected bool isStoryCompleted;

    private Arrival arrival;
    private bool isAnswered;

    /// <summary>
    /// It has been seen, and the reader hasn't chosen yet. Whoever taps on hasn't seen what there is to choose. Else taps and keys do nothing,
    /// but the buttons are there: without a way back, the key for it would end the game.
    /// </summary>
    public bool LeadsOn => !isAnswered && Time.Now - arrival.Moment >= SecondsWithoutTaps && (maskBtn.Object.ActiveSelf || !arrival.IsOverlooked);

    private static StoryDirector Director => StoryDirector.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static string Code => Director.StoryCode;

    public override void InitData(string storyCode, int endChapter)
    {
        base.InitData(storyCode, endChapter);
        isStoryCompleted = StoryUtility.HasReachedEndOfCurStoryVersion(endChapter) && GameConfigManager.Instance.GetStoryData(Code) is { Updating: false };
        if (isStoryCompleted)
            bottomText.text = "PHONE_TAP_TO_CONTINUE";
    }

    public override void SetAsFinalView(Action homeCallback, Action nextCallback)
    {
        base.SetAsFinalView(homeCallback, nextCallback);
        if (isStoryCompleted && Player.GetRecommendedStories(Code, isSimilar: true) is { } similar
            && similar.Count >= DataEntityManager.Instance.SimilarStoriesDisplayCount)
        {
            // They come when the reader has tapped this view away.
            bottomText.text = "STORY_DONE_HINT";
            StoryDisplayManager.Instance.UIManager.SetSimilarStories(Code, similar);
            return;
        }
        homeBtn.Object.SetActive(true);
        nextBtn.Object.SetActive(true);
        commentBtn.Object.SetActive(true);
        maskBtn.Object.SetActive(false);
        bottomText.Object.SetActive(false);
        DetermineShowNextChapterBtn();
    }

    public override void Close()
    {
        DisableAllButtons();
        if (Anim is not null)
            Anim.Play("out");
        else
            PostClose();
    }

    /// <summary>A tap anywhere; on the last view only the buttons lead on.</summary>
    public void OnClickMaskBtn()
    {
        if (LeadsOn && maskBtn.Object.ActiveSelf)
            Close();
    }

    protected override void OnCreate()
    {
        homeBtn.Object.SetActive(false);
        nextBtn.Object.SetActive(false);
        homeBtn.Clicked.AddListener(OnClickHome);
        nextBtn.Clicked.AddListener(OnClickNextChapter);
        maskBtn.Clicked.AddListener(OnClickMaskBtn);
        commentBtn.Clicked.AddListener(OnClickComments);
    }

    protected override void OnEnable()
    {
        TamberEventManager.Raise(new HideHUDMenuEvent());
        (arrival, isAnswered) = (Arrival.Now, false);
    }

    public void EnableAllButtons() => isAnswered = false;

    public void DisableAllButtons() => isAnswered = true;

    private void DetermineShowNextChapterBtn()
    {
        var catalogue = GameConfigManager.Instance;
        var available = catalogue.GetStoryAvailableChapterLength(Code);
        var isThere = !StoryUtility.HasReachedEndOfCurStoryVersion(_endChapterIndex) && _endChapterIndex < available;
        var isComing = catalogue.GetStoryData(Code)?.Updating == true || available < catalogue.GetTotalUpdatedChapterCount(Code);
        nextBtn.Interactable = isThere;
        // Enter turns pages. Held on to, it must not buy the next chapter, nor lead to the lobby, where it would buy another one.
        ticketPrice.Show(Code, costsTicket => nextBtn.IsDefault = isThere && !costsTicket);
        // The way on is then the first that Tab comes to.
        Focus.Set(isThere ? homeBtn : commentBtn);
        nextBtn.Get<GoldButton>()?.IsGold = isThere;
        nextBtnTxt.text = isThere ? "INGAME_CHAPTERCOMPLETE_NEXTCHAPTER"
            : isComing ? "INGAME_CHAPTERCOMPLETE_COMINGSOON"
            : "INGAME_CHAPTERCOMPLETE_COMPLETED";
    }

    private void OnClickComments()
    {
        if (LeadsOn)
            UISubviewComment.Show(Code, _endChapterIndex);
    }

    private void OnClickHome()
    {
        if (!LeadsOn)
            return;
        _homeCallback?.Invoke();
        Close();
        AnalyticsData.ResetStorySession();
    }

    private void OnClickNextChapter()
    {
        if (!LeadsOn)
            return;
        DisableAllButtons();
        var next = _endChapterIndex + 1;
        if (TryUpdateApp())
            EnableAllButtons();
        else if (Player.IsPayTicket(Code, next))
            EnterStory();
        else if (Player.IsDonotNeedKey(Code))
            EnterWithTicket();
        else
            Player.CostTicket(1, true, _ => EnterWithTicket(), () =>
            {
                EnableAllButtons();
                // Without a connection the player has heard so already.
                if (!Player.HasTickets(1))
                    OpenNotEnoughTicket();
            }, ItemUseSource.use_story_chapter);

        void EnterWithTicket()
        {
            Player.SetTicketChecked(Code, next, true);
            // In the frame in which the ticket went: what follows may take a while.
            Player.SaveLocal();
            EnterStory();
        }
    }

    /// <returns>False when this program can show the next chapter.</returns>
    private bool TryUpdateApp()
    {
        if (GameConfigManager.Instance.GetStoryData(Code)?.Chapters?.ElementAtOrDefault(_endChapterIndex) is { } chapter && !VersionConfigUtility.NeedUpdateApp(chapter))
            return false;
        VersionConfigUtility.PopUpdateAppView(chapter: true);
        return true;
    }

    private void EnterStory()
    {
        AnalyticsData.SetStorySessionID(Code);
        Close();
        _nextCallback?.Invoke();
    }

    private static void OpenNotEnoughTicket()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopNotEnoughTicket>(nameof(UIPopNotEnoughTicket)) is not { } view)
            return;
        view.StoryCode = Code;
        view.Open();
    }
}
