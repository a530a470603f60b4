using Quorvel;
using Quorvel.History;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>A state of an animator, and how long it plays.</summary>
public sealed class PrefabAnimData
{
    [Field] public string Name = "";

    /// <summary>Seconds.</summary>
    [Field] public float Duration;
}

/// <summary>Takes the selected thing: locked, for its price, or free. While a tap is decided, the screen takes no other.</summary>
public sealed class UIItemChoiceConfirmBtn : StoryAnimBase
{
    [Field] private List<SceneObject> grayMasks = [];
    [Field] private UITextLocalization displayText = null!;

    /// <summary>Of text and lock, on either look.</summary>
    [Field] private Color freeTextColor, costTextColor;

    [Field] private SceneObject freeChoiceObj = null!, costChoiceObj = null!;
    [Field] private Image lockIcon = null!;
    [Field] private UITextLocalization costText = null!;
    [Field] private SceneObject costImage = null!;
    [Field] private PrefabAnimData In = new(), Choose = new(), Out = new();

    private readonly DiamondOffer offer = new();
    private Animator? anim;
    private Button button = null!;
    private Action? _callback, _onClickButton;
    private LineOption _option = null!;
    private string _tag = "";

    private static StoryDirector Director => StoryDirector.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    /// <param name="callback">The option is taken, and the button has gone.</param>
    public void Refresh(LineOption option, string tag, Action callback)
    {
        (_option, _tag, _callback) = (option, tag, callback);
        _tweenRecorder.KillAllTweens();
        SetButtonType();
        Object.SetActive(false);
        // As high as its text, which is narrower beside a price.
        Layout.RebuildNow(Object.Box);
        Object.Parent!.Box.Height = Layout.PreferredHeight(Object.Box);
        Open();
    }

    public override void Open()
    {
        SetInteractable(false);
        Object.SetActive(true);
        PlayAnim(In, () => SetInteractable(true));
    }

    public override void Close() => PlayAnim(Out, () =>
    {
        PostClose();
        _callback?.Invoke();
    });

    protected override void OnCreate()
    {
        (button, anim) = (Get<Button>()!, Get<Animator>());
        button.Clicked.AddListener(OnClickButton);
    }

    protected override void OnEnable() => this.Listen<PurchaseSubscriptionEvent>(OnSubscription);

    protected override void OnDisable() => offer.StoryPaymentRemove();

    private void PlayAnim(PrefabAnimData state, Action callback)
    {
        anim?.Play(state.Name);
        DODelay(state.Duration, callback);
    }

    private void SetInteractable(bool value) => button.Interactable = value;

    private void SetButtonType()
    {
        var isLocked = ANTLRUtility.HasMetLockCondition(_option);
        var isPaid = !isLocked && _option.CostType == CommandConstants.DIAMOND && !ANTLRUtility.HasMetFreeCondition(_option);
        var mustPay = !isLocked && StoryUtility.MustPay(_option, _tag);
        _onClickButton = isLocked ? OnClickLockButton
            : mustPay ? OnClickCostButton
            : OnConfirmed;

        lockIcon.Object.SetActive(isLocked);
        grayMasks.ForEach(mask => mask.SetActive(isLocked));
        freeChoiceObj.SetActive(!isPaid);
        costChoiceObj.SetActive(isPaid);
        costImage.SetActive(mustPay);
        StoryUtility.SetTextLocalization(displayText, _option.GetDisplayText());
        displayText.TargetText!.Color = lockIcon.Color = isPaid ? costTextColor : freeTextColor;
        if (mustPay)
            ShowPrice();
        TamberEventManager.Raise(mustPay ? new ShowDiamondStatusEvent() : new HideDiamondStatusEvent());
    }

    private void ShowPrice() => costText.ShowWords(StoryUtility.PriceOf(_option.CostAmount));

    private void OnSubscription(PurchaseSubscriptionEvent _) => ShowPrice();

    private void OnClickButton()
    {
        TamberEventManager.Raise(FullScreenLock.LockEvent);
        _onClickButton?.Invoke();
    }

    private void OnClickLockButton()
    {
        StoryUtility.ShowLockTip(_option.GetTipText());
        Unlock();
    }

    private void OnClickCostButton()
    {
        var (cost, letter) = (_option.CostAmount, _option.ChoiceLetter!);
        if (!Player.HasEnoughDiamond(cost, out var trueCost))
        {
            Unlock();
            offer.Open(trueCost, _tag, letter, OnPaid, OnClickButton);
            return;
        }
        AurivoxAudioManager.Instance.PlayClick();
        Player.SpendDecentHatInStory(trueCost, Director.StoryCode, Director.ChapterIndex, _tag, letter, isVIP: trueCost < cost,
            onSuccess: _ => OnPaid(),
            onFailed: () =>
            {
                LogUtil.Error("[{0}] CostDiamond {1} Failed!", nameof(UIItemChoiceConfirmBtn), trueCost);
                Unlock();
            });
    }

    private void OnPaid()
    {
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_PremiumChoice");
        if (this.Alive())
            OnConfirmed();
        else
            Unlock();
    }

    private void OnConfirmed()
    {
        Unlock();
        TamberEventManager.Raise(new ClickItemChoiceConfirmEvent());
        TamberEventManager.Raise(new HistoryOptionDataEvent(_option, _tag));
        SetInteractable(false);
        PlayAnim(Choose, Close);
        Player.Save();
    }

    private static void Unlock() => TamberEventManager.Raise(FullScreenLock.UnlockEvent);
}
