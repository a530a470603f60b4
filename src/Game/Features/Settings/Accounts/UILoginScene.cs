using System.Collections;
using System.Numerics;
using Quorvel.Login;
using Quorvel.Scene;
using Quorvel.UserData;

namespace Quorvel.UI;

/// <summary>Binds an account elsewhere to a player whom only this device knows. The first time is rewarded, and the game starts anew with it.</summary>
public sealed class UILoginScene : UIOrvaneAnimView
{
    /// <summary>Whoever comes back from the provider's own program without an answer has changed their mind.</summary>
    private const float SecondsForAnAnswer = 0.5f;

    [Field] private Button btnFacebookLogin = null!, btnGoogleLogin = null!, btnAppleLogin = null!;
    [Field] private UITextLocalization bonusTxt = null!;
    [Field] private Toggle agreeToggle = null!;

    /// <summary>Holds the buttons.</summary>
    [Field] private SceneObject loginArea = null!;

    private ELoginType _targetLoginType = ELoginType.None;
    private bool _waitingForLoginCallback;
    private Routine? _delayFailedCoroutine;

    /// <summary>Null while it isn't open.</summary>
    public static UILoginScene? Instance { get; private set; }

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static int Bonus => DataEntityManager.Instance.SocialLoginRewardCount;

    public override void Show()
    {
        base.Show();
        bonusTxt.SetParam("Count", Bonus.ToString(), refresh: true);
    }

    public void OpenTermsOfServiceView() => LegalTexts.OpenTerms(isOverPage: false);

    public void OpenPrivacyPolicyView() => LegalTexts.OpenPolicy(isOverPage: false);

    /// <summary>The text beside the box counts as the box.</summary>
    public void ToggleAgreement()
    {
        AurivoxAudioManager.Instance.PlayClick();
        agreeToggle.IsOn = !agreeToggle.IsOn;
    }

    public void TryLoginFacebook() => TryLogin(ELoginType.Facebook);

    public void TryLoginGoogle() => TryLogin(ELoginType.Google);

    public void TryLoginApple() => TryLogin(ELoginType.Apple);

    public void TryLogin(ELoginType target)
    {
        if (!agreeToggle.IsOn)
        {
            UIPopCommonWarningMin.CreateView("SOCIAL_SIGN_IN_AGREEMENT_CHECK", "COMMON_POP_TIPS_TITLE", "BUTTON_CONFIRM", "", bSingleButton: true)?.Open();
            return;
        }
        if (target is ELoginType.Device or ELoginType.None)
        {
            LogUtil.Error("[UIPageMeView] TryLogin Wrong Target LoginType: {0}", target);
            return;
        }
        if (Player.LoginType != ELoginType.Device)
        {
            LogUtil.Error("[UIPageMeView] TryLogin Wrong LoginType: {0}", Player.LoginType);
            return;
        }
        ShowWays(false);
        (_targetLoginType, _waitingForLoginCallback) = (target, true);
        SocialLoginHelper.TryBindSocialAccount(target);
    }

    protected override void OnStart()
    {
        base.OnStart();
        btnAppleLogin.Object.SetActive(DeviceUtility.IsIOS());
        if (UIChiefDirector.Instance is not { } director || btnClose is null)
            return;
        Object.Box.Size = director.overlay.Root.Box.Size;
        Object.LocalPosition = Object.LocalPosition with { Y = -director.overlay.SafeRoot.LocalPosition.Y };
        btnClose.Object.Box.AnchoredPosition -= new Vector2(0, director.overlay.TopCutout.Height);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Instance = this;
        btnFacebookLogin.Clicked.AddListener(TryLoginFacebook);
        btnGoogleLogin.Clicked.AddListener(TryLoginGoogle);
        btnAppleLogin.Clicked.AddListener(TryLoginApple);
        this.Listen<BindSocialAccountSuccessEvent>(OnBound);
        this.Listen<BindSocialAccountCanceledEvent>(OnCanceled);
        this.Listen<BindSocialAccountFailedEvent>(OnFailed);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (Instance == this)
            Instance = null;
        foreach (var button in (Button[])[btnFacebookLogin, btnGoogleLogin, btnAppleLogin])
            button.Clicked.RemoveAllListeners();
    }

    protected override void OnPause(bool paused)
    {
        _delayFailedCoroutine?.Stop();
        _delayFailedCoroutine = null;
        if (!paused && IsWaitingForFacebook)
            _delayFailedCoroutine = StartRoutine(GiveUpLater());

        IEnumerator GiveUpLater()
        {
            yield return Wait.RealSeconds(SecondsForAnAnswer);
            _delayFailedCoroutine = null;
            if (IsWaitingForFacebook)
                TamberEventManager.Raise(new BindSocialAccountCanceledEvent(_targetLoginType));
        }
    }

    private bool IsWaitingForFacebook => _waitingForLoginCallback && _targetLoginType == ELoginType.Facebook;

    private void ShowWays(bool areShown)
    {
        loginArea.SetActive(areShown);
        btnClose?.Object.SetActive(areShown);
    }

    private void StopWaiting() => (_targetLoginType, _waitingForLoginCallback) = (ELoginType.None, false);

    private void OnBound(BindSocialAccountSuccessEvent _)
    {
        CheckSocialLoginBonusClaim();
        StopWaiting();
    }

    private void OnCanceled(BindSocialAccountCanceledEvent _)
    {
        ShowWays(true);
        StopWaiting();
    }

    private void OnFailed(BindSocialAccountFailedEvent failure)
    {
        StopWaiting();
        if (!failure.NeedReload)
        {
            LoginManager.Logout(failure.LoginType);
            ShowWays(true);
            return;
        }
        var view = UIPopCommonWarningMin.CreateView("TIPS_ACCOUNT_SWITCH_WARNING_CONTENT", "TIPS_ACCOUNT_SWITCH_WARNING_TITLE",
            "BTN_SWITCH_ACCOUNT", "BTN_STAY_ON_CURRENT_ACCOUNT", bSingleButton: false, isCareful: true);
        if (view is null)
        {
            Stay();
            return;
        }
        view.RegisterButton(() =>
        {
            LoginManager.RecordedLoginType = failure.LoginType;
            StartAnew();
        }, Stay);
        view.Open();

        // Still signed in with this account, the player would come back as its owner after the next logout.
        void Stay()
        {
            LoginManager.Logout(failure.LoginType);
            Close();
        }
    }

    private void CheckSocialLoginBonusClaim()
    {
        if (Player.IsSocialLoginRewardClaimed())
        {
            Close();
            return;
        }
        DisableAllButtons();
        List<ItemGroup> bonus = [new(Item.Diamond, Bonus)];
        Player.AddItems(bonus, true, "SocialLogin", (_, _, _) =>
        {
            Player.SetSocialLoginRewardClaimed();
            AnalyticsUtility.RewardGet("", nameof(ItemSource.res_fb), (int)Item.Diamond, Bonus);
            UIPopCommonReward.PopReward(bonus, null, () => BaseOrvaneScene.CurrentScene?.StartRoutine(Reload()));
        }, () =>
        {
            // The account is bound by now: the way out has to be there.
            ShowWays(true);
            EnableAllButtons();
        }, ItemSource.res_fb, -1);
    }

    private IEnumerator Reload()
    {
        yield return Wait.Seconds(0.1f);
        if (this.Alive())
            Close();
        yield return Wait.NextFrame;
        StartAnew();
    }

    private static void StartAnew()
    {
        AnalyticsData.ResetStorySession();
        OrvaneSceneDirector.Instance.SwitchTo(ESceneType.Loading, withLoadingView: false);
        MailManager.Instance.ClearMail();
    }
}
