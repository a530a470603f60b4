using Quorvel.Config.Remote;
using Quorvel.Login;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>The player's profile, and the ways to all that belongs to the account.</summary>
public sealed class UIPageMeView : Component
{
    private const string SOCIAL_SIGN_IN_LOCALIZATION_ID = "LOBBY_ME_SOCIAL_SIGN_IN", SOCIAL_SIGN_OUT_LOCALIZATION_ID = "LOBBY_ME_SOCIAL_SIGN_OUT";
    private const string In = "in";

    /// <summary>"in" while the page is shown.</summary>
    [Field] private Animator _Anim = null!;

    [Field] private UIRect Content = null!;
    [Field] private Label _userNameTxt = null!, _userIdTxt = null!;
    [Field] private UITextLocalization _LoginTxt = null!;
    [Field] private Button btnLogin = null!;
    [Field] private SceneObject? bonusNode, signedInNode, mailBoxRedpoint, MyCommentRedpoint, UserImageRedpoint;
    [Field] private UIUserAvatar UserAvatar = null!;
    [Field] private UITextLocalization? bonusCount;
    [Field] private UIBookList BookvaultList = null!;
    [Field] private UIDayPassBar DayPass = null!;
    [Field] private UILoginType? _LoginType;

    /// <summary>The way on, as long as the player hasn't signed in.</summary>
    [Field] private SceneObject? signInLook;

    /// <summary>All about accounts elsewhere, which not every server knows.</summary>
    [Field] private SceneObject? accounts;

    /// <summary>Beside the cover of a story, as long as that is the only one: where the player is.</summary>
    [Field] private SceneObject? onlyStory;

    [Field] private UITextLocalization onlyChapter = null!, onlyChapterTitle = null!;
    [Field] private ChapterSteps onlyProgress = null!;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void InitView()
    {
        _userNameTxt.Text = RichText.Escape(Player.UserName);
        _userIdTxt.Text = $"ID {Player.UserId}";
        UserAvatar.RegisterButton(OnUserAvatar);
        UserAvatar.InitAvatar();
        RefreshLogin(IsSocial(Player.LoginType));
        accounts?.SetActive(!GameServerAddress.IsShared);
        _LoginType?.RefreshLoginLogo();
        ShowStories();
    }

    /// <summary>From its top.</summary>
    public void ShowMe()
    {
        Content.AnchoredPosition = Content.AnchoredPosition with { Y = 0 };
        _Anim.SetBool(In, true);
        if (Player.HasFreeDayPassCard())
            DayPass.Show();
        else
            DayPass.Hide();
    }

    public void HideMe() => _Anim.SetBool(In, false);

    public void RefreshPage() => BookvaultList.Reset();

    public void RefreshLogin(bool isSocialLogin)
    {
        btnLogin.Clicked.RemoveAllListeners();
        _LoginTxt.text = isSocialLogin ? SOCIAL_SIGN_OUT_LOCALIZATION_ID : SOCIAL_SIGN_IN_LOCALIZATION_ID;
        bonusNode?.SetActive(!isSocialLogin);
        signedInNode?.SetActive(isSocialLogin);
        signInLook?.SetActive(!isSocialLogin);
        bonusCount?.SetParam("Count", DataEntityManager.Instance.SocialLoginRewardCount.ToString(), refresh: true);
        btnLogin.Clicked.AddListener(isSocialLogin ? TryLogout : TryLogin);
    }

    public void TryLogin() => OpenPopup(nameof(UILoginScene));

    /// <summary>Asks twice.</summary>
    public void TryLogout()
    {
        // An account that was bound just now is the player's from the next start on, but can be left already.
        if (!IsSocial(Player.LoginType) && !IsSocial(LoginManager.RecordedLoginType))
            return;
        var first = UIPopCommonWarningMax.CreateView("TIPS_ACCOUNT_LOGOUT_WARNING_CONTENT", "TIPS_ACCOUNT_LOGOUT_WARNING_TITLE",
            "BTN_LOGOUT_ACCOUNT", "BTN_STAY_ON_CURRENT_ACCOUNT", bSingleButton: false, isCareful: true);
        if (first is null)
            return;
        first.RegisterButton(static () =>
        {
            var second = UIPopCommonWarningMin.CreateView("TIPS_ACCOUNT_LOGOUT_WARNING_CONTENT2", "TIPS_ACCOUNT_LOGOUT_WARNING_TITLE2",
                "BTN_LOGOUT_ACCOUNT2", "BTN_STAY_ON_CURRENT_ACCOUNT2", bSingleButton: false, isCareful: true);
            if (second is null)
                return;
            second.RegisterButton(SocialLoginHelper.Logout, null);
            second.Open();
        }, null);
        first.Open();
    }

    public void TryOpenMailBoxView() => OpenPage("UISubviewMailBoxView");

    public void TryOpenMyComments() => OpenPage(nameof(UISubviewMyComment));

    /// <summary>To choose another picture or frame.</summary>
    public void OnUserAvatar()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopChangeUserAvatar>(nameof(UIPopChangeUserAvatar)) is not { } view)
            return;
        view.Init(UserAvatar);
        view.Open();
    }

    /// <summary>To dress the player's own figure.</summary>
    public void OnUserImage() => OpenPage(nameof(UISubviewUserImage));

    public void TryOpenSettings() => OpenPage(nameof(UISubviewSettings));

    public void TryOpenLanguage() => OpenPopup("UIPopSystemChangeLanguageV2");

    public void TryOpenRedemptionCodeView() => OpenPopup(nameof(UIPopRedemptionCodeView));

    public void TryOpenContactView() => UIContactView.ContactUs();

    public void TryOpenServiceView() => LegalTexts.OpenTerms(isOverPage: false);

    public void TryOpenPrivacyPolicyView() => LegalTexts.OpenPolicy(isOverPage: false);

    protected override void OnEnable()
    {
        this.Listen<BindSocialAccountSuccessEvent>(OnBindSocialAccountSuccess);
        this.Listen<RefreshDiscoverPageViewEvent>(_ => ShowStories());
    }

    protected override void OnStart()
    {
        Register(RedpointSystem.RedpointType.MailBox_Redpoint, mailBoxRedpoint);
        Register(RedpointSystem.RedpointType.MyComment_Redpoint, MyCommentRedpoint);
        Register(RedpointSystem.RedpointType.UserImage_Redpoint, UserImageRedpoint);

        static void Register(RedpointSystem.RedpointType type, SceneObject? badge)
        {
            if (badge is not null)
                RedpointSystem.RedpointManager.Instance.RegisterRedpoint(type, new RedpointSystem.RedpointCell(badge, null));
        }
    }

    private void ShowStories()
    {
        BookvaultList.InitBookList(Player.VisitedStories, new StoryEnterAnalyticsContext("book vault", "", 0, "", 0), EnterStorySource.page_me);
        ShowOnlyStory(Player.VisitedStories.FindAll(LobbyStories.CanShow));
        Layout.RebuildNow(Content);
    }

    private void ShowOnlyStory(List<string> stories)
    {
        onlyStory?.SetActive(stories.Count == 1);
        if (onlyStory is null || stories is not [var code])
            return;
        onlyChapter.SetParam("CurChapter", $"{LobbyStories.ChapterOf(code)}");
        onlyChapter.SetParam("TotalChapter", $"{GameConfigManager.Instance.GetStoryData(code)!.TotalChapterCount}", refresh: true);
        onlyChapterTitle.text = $"ChapterDesc_{code}_{LobbyStories.ChapterOf(code)}";
        onlyProgress.Show(code);
    }

    private void OnBindSocialAccountSuccess(BindSocialAccountSuccessEvent e) => RefreshLogin(IsSocial(e.LoginType));

    private static bool IsSocial(ELoginType type) => type is not (ELoginType.None or ELoginType.Device);

    private static void OpenPopup(string name) => WindowManager.Instance?.LoadPanel<UIBaseAnimationView>(name)?.Open();

    private static void OpenPage(string name)
    {
        // The second of two quick taps finds the window on its way.
        if (WindowManager.Instance?.OpeningWindow?.Name != name)
            WindowManager.Instance?.LoadPage<UIBaseAnimationView>(name)?.Open();
    }
}
