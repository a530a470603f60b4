using Quorvel;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>An option with its price, lock and attribute. A paid one is paid before it counts as picked.</summary>
public class UIChoiceBtnModern : UIChoiceBtn
{
    [Field] private List<SceneObject> grayMasks = [];
    [Field] private UITextLocalization displayText = null!;
    [Field] private SceneObject freeChoiceObj = null!, costChoiceObj = null!, costGroup = null!;

    /// <summary>Marks a paid option that is the reader's already.</summary>
    [Field] private SceneObject owned = null!;

    [Field] private Image lockIcon = null!;
    [Field] private SceneObject attrIcon = null!;
    [Field] private Image attrIconImage = null!;

    /// <summary>The price is a subscriber's.</summary>
    [Field] private SceneObject discountTag = null!;

    /// <summary>Keeps the place of a price, so that all texts of a choice are equally wide.</summary>
    [Field] private SceneObject Empty = null!;

    [Field] private Label cost = null!;

    /// <summary>Before the discount.</summary>
    [Field] private Label originalCost = null!;

    /// <summary>Of text and lock, on either look.</summary>
    [Field] private Color freeTextColor, costTextColor;

    [Field] private float outTime = 0.25f, leaveTime = 0.25f;

    private Tween? motion;

    /// <summary>The price after one advert, two, and so on.</summary>
    private List<int> adsPrices = [];

    /// <summary>In diamonds, before a subscriber's discount.</summary>
    public int CostCount { get; private set; }

    public string ChoiceLetter { get; private set; } = "";

    /// <summary>How adverts can make this option cheaper.</summary>
    public StoryChoiceAdsType AdsType { get; private set; }

    /// <summary>In diamonds, before any advert.</summary>
    public int OriginalCostCount { get; private set; }

    /// <summary>How often adverts have lowered the price.</summary>
    public int CurrentDecreaseTimesByAds { get; private set; }

    /// <summary>Adverts until it can't get any cheaper.</summary>
    public int AdsSteps => adsPrices.Count;

    /// <summary>Also of an option that never came in.</summary>
    private Animator Anim => Get<Animator>()!;

    private LineOption Option => _uiMainChoice.LineGroupChoice.Options[_index];

    private string Tag => _uiMainChoice.LineGroupChoice.Tag;

    private bool IsDiamond => Option.CostType == CommandConstants.DIAMOND;

    private bool MustPay => StoryUtility.MustPay(Option, Tag);

    public override void Init(LineOption option)
    {
        ChoiceLetter = option.ChoiceLetter ?? "";
        StoryUtility.SetTextLocalization(displayText, option.GetDisplayText());
    }

    public override void Init(UIMainChoiceBase uiMainChoice, int i)
    {
        base.Init(uiMainChoice, i);
        motion?.Kill();
        Init(Option);
        InitPrice();
        InitAttributeIcon();
        var isLocked = ANTLRUtility.HasMetLockCondition(Option);
        lockIcon.Object.SetActive(isLocked);
        grayMasks.ForEach(mask => mask.SetActive(isLocked));
        SetButtonAction(() => GetButtonCallback()());
    }

    /// <summary>What a tap does as things stand now.</summary>
    public Action GetButtonCallback() =>
        ANTLRUtility.HasMetLockCondition(Option) ? () => StoryUtility.ShowLockTip(Option.GetTipText())
        : MustPay ? OnClickDiamondButton
        : () => _uiMainChoice.Pick(_index);

    public void OnClickDiamondButton()
    {
        var (player, director) = (PlayerDataManager.Instance, StoryDirector.Instance);
        if (!player.HasEnoughDiamond(CostCount, out var trueCost))
        {
            _uiMainChoice.Offer.Open(trueCost, Tag, ChoiceLetter, () => _uiMainChoice.Pick(_index), OnClickDiamondButton);
            return;
        }
        _uiMainChoice.SetButtonsInteractable(false);
        player.SpendDecentHatInStory(trueCost, director.StoryCode, director.ChapterIndex, Tag, ChoiceLetter, isVIP: trueCost < CostCount,
            onSuccess: _ =>
            {
                // In place of the click of a pick: the tap has been heard.
                AurivoxAudioManager.Instance.PlayClick("UI_PremiumChoice");
                _uiMainChoice.Pick(_index);
            },
            onFailed: () =>
            {
                _uiMainChoice.SetButtonsInteractable(true);
                LogUtil.Error($"[UIMainChoiceModern] CostDiamond {CostCount}/trueCost {trueCost} Failed!");
            });
    }

    /// <summary>How high the button has to be for its text. Works before it shows.</summary>
    public float MeasureHeight()
    {
        Layout.RebuildNow(Object.Box);
        return Layout.PreferredHeight(Object.Box);
    }

    /// <summary>Texts of a choice line up: an option without an icon leaves its place empty.</summary>
    public void CheckShowIconAlignment(bool hasIcon)
    {
        attrIcon.SetActive(hasIcon);
        attrIconImage.Enabled = attrIconImage.Sprite is not null;
    }

    public void CheckShowDiamondAlignment(bool hasDiamond) => Empty.SetActive(hasDiamond && !costGroup.ActiveSelf);

    public void PlayMoveInAnimation(float delayTime) => Move(new Sequence().AppendInterval(delayTime).AppendCallback(() => Object.SetActive(true)));

    public void PlayButtonPressAnimation() => Anim.Play("choose");

    public void PlaySlideOutAnimation(float delayTime) => Leave("slideout", delayTime, outTime);

    public void PlayFadeOutAnimation(float delayTime) => Leave("fadeout", delayTime, leaveTime);

    protected override void OnEnable()
    {
        this.Listen<Discount50SuccessEvent>(OnDiscount50);
        this.Listen<DiscountStepByStepEvent>(OnDiscountStep);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
    }

    private void Leave(string state, float delayTime, float seconds) => Move(new Sequence().AppendInterval(delayTime)
        .AppendCallback(() => Anim.Play(state)).AppendInterval(seconds).AppendCallback(() => Object.SetActive(false)));

    private void Move(Sequence next)
    {
        motion?.Kill();
        motion = next.For(Object);
    }

    private void InitPrice()
    {
        var isPaid = IsDiamond && !ANTLRUtility.HasMetFreeCondition(Option);
        freeChoiceObj.SetActive(!isPaid);
        costChoiceObj.SetActive(isPaid);
        displayText.TargetText!.Color = lockIcon.Color = isPaid ? costTextColor : freeTextColor;
        originalCost.Object.SetActive(false);
        costGroup.SetActive(MustPay);
        owned.SetActive(isPaid && !MustPay);
        CostCount = OriginalCostCount = MustPay ? Option.CostAmount : 0;
        InitAds();
        ShowPrice();
        if (MustPay)
            _uiMainChoice.SetShowIconState(true);
    }

    private void ShowPrice()
    {
        (cost.Text, originalCost.Text) = (StoryUtility.PriceOf(CostCount), StoryUtility.PriceOf(OriginalCostCount));
        discountTag.SetActive(OriginalCostCount > 0 && PlayerDataManager.Instance.HasSubscriptionRights);
    }

    /// <summary>With more beside it, the text may need another line.</summary>
    private void ShowNewPrice()
    {
        ShowPrice();
        if (OriginalCostCount > 0)
            _uiMainChoice.FitButtons();
    }

    private void InitAds()
    {
        CurrentDecreaseTimesByAds = 0;
        (AdsType, adsPrices) = (StoryChoiceAdsType.None, []);
        if (CostCount == 0 || ANTLRUtility.HasMetLockCondition(Option))
            return;
        if (MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.Discount50Choice))
            (AdsType, adsPrices) = (StoryChoiceAdsType.Discount50, [(CostCount + 1) / 2]);
        else if (MonetizationUtility.CheckAdsLevelAvaliable(EPlacement.PaidToFreeChoice)
            && DataEntityManager.Instance.GetChoiceAdsArray(CostCount)?.FindAll(price => price < CostCount) is { Count: > 0 } steps)
            (AdsType, adsPrices) = (StoryChoiceAdsType.DiscountStepByStep, steps);
    }

    private void OnDiscount50(Discount50SuccessEvent _) => TakeAdsPrice();

    private void OnDiscountStep(DiscountStepByStepEvent _) => TakeAdsPrice();

    private void OnSubscription(PurchaseSubscriptionEvent _) => ShowNewPrice();

    private void TakeAdsPrice()
    {
        if (CurrentDecreaseTimesByAds == adsPrices.Count)
            return;
        CostCount = adsPrices[CurrentDecreaseTimesByAds++];
        originalCost.Object.SetActive(true);
        ShowNewPrice();
    }

    private void InitAttributeIcon()
    {
        attrIconImage.Sprite = null;
        if (string.IsNullOrEmpty(Option.ShowIcon) || StoryDirector.Instance.StoryConfig is not { } config
            || config.GetSpecialAttribute(Option.ShowIcon) is not { } attribute)
            return;
        attrIconImage.Sprite = ResourcesAsset.Load<Sprite>(ResourcesRoute.AttributeIconSprite(StoryDirector.Instance.StoryCode, attribute._icon));
        _uiMainChoice.ShowAttributePreview(attribute, attrIconImage.Sprite);
    }
}
