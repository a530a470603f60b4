using Quorvel;
using Quorvel.History;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What the view asks for each part of a look.</summary>
public sealed class LookChoiceTipLocalization
{
    [Field] public string LookPart = "";
    [Field] public string LocalizationId = "";
}

/// <summary>Face, hair, clothes: the character wears what is on show, arrows and swipes lead to the next.</summary>
public partial class UILookChoiceModern : UILookChoice, IPointerDrag, IPointerEndDrag
{
    /// <summary>Twinkles around a character in new clothes.</summary>
    private const string LOOK_CHOICE_SHINING_STAR = "Screen_LookChoiceShiningStar";

    [Field] private SceneObject Mask = null!;

    /// <summary>A light over the look that was taken.</summary>
    [Field] private Animator FlashAnim = null!;

    /// <summary>Hides the text about the look, and shows it again.</summary>
    [Field] private Button bottomBtn = null!;

    [Field] private UICarouselIndicatorGroup dotsGroup = null!;
    [Field] private UITextLocalization titleText = null!, contentText = null!, singleLine = null!;

    /// <summary>Faces have a name only.</summary>
    [Field] private SceneObject normalGroup = null!, singleGroup = null!;

    [Field] private UIConfirmBtn confirmBtn = null!;
    [Field] private Button WatchAdsButton = null!;
    [Field] protected UITextLocalization tipText = null!;
    [Field] private List<LookChoiceTipLocalization> tipLocalizationDic = [];

    /// <summary>In pixels of the canvas.</summary>
    [Field] private float DragThreshold = 200;

    // Seconds.
    [Field] private float ChangeOutTime = 0.5f, InAnimTime = 0.417f, ChangeAnimTime = 1.1f, HideAnimTime = 0.3f, ShowAnimTime = 0.3f, CloseViewDelay = 1.6f;
    [Field] private float FlashAnimDelay = 0.1f, ShiningStarDelay = 0.1f, ShiningStarDuration = 1.5f;
    [Field] private float FirstUIInTime = 0.3f, UIInTime = 0.1f;

    /// <summary>As <see cref="ChangeOutTime"/> and <see cref="ChangeAnimTime"/>, while the text about the look is hidden.</summary>
    [Field] private float Change2OutTime = 0.5f, Change2AnimTime = 1.1f;

    private bool isHideState;

    private static StoryDirector Director => StoryDirector.Instance;

    private static StoryDisplayManager DisplayManager => StoryDisplayManager.Instance;

    /// <summary>One look alone leads nowhere.</summary>
    private bool HasOthers => UnlockOptionCount > 1;

    public override void InitView(LineGroupAppearanceChoice group)
    {
        base.InitView(group);
        Mask.Name = "Mask_" + group.Tag;
        (currentWatchAdStep, Discount50AdsTrigger) = (0, false);
        confirmBtn.Init();
        dotsGroup.InitDots(UnlockOptionCount, 0);
        leftBtn.Object.SetActive(HasOthers);
        rightBtn.Object.SetActive(HasOthers);
        FlashAnim.Object.SetActive(false);
        PreOpen();
        SetInput(false);
        var shield = UnreadShield.Raise(Object);
        RecordTween(new Sequence().Append(DOCharZoom()).AppendInterval(group.IsFirst ? FirstUIInTime : UIInTime).AppendCallback(() =>
        {
            SetInfoBox();
            Anim.Play("in");
        }).AppendInterval(InAnimTime).AppendCallback(() =>
        {
            SetInput(true);
            shield.CameAt = Time.Now;
            StartWaitCycle();
        }));
        ActivitiesBesideChoice.Show();
    }

    public override void Close()
    {
        TamberEventManager.Raise(new ShowHUDMenuEvent());
        TamberEventManager.Raise(new HideDiamondStatusEvent(isDelay: true));
        ActivitiesBesideChoice.Hide();
        PostClose();
    }

    public override void TryToggle(ChoiceDirection direction)
    {
        AurivoxAudioManager.Instance.PlayClick();
        TamberEventManager.Raise(new ClickScreenEvent());
        if (isChanging)
            return;
        isChanging = true;
        SetNewIndex(direction);
        SetInput(false);
        // A hidden text stays so.
        if (!isHideState)
            Anim.Play("change");
        RecordTween(new Sequence().Append(DisplayManager.RefreshAppearanceChoice(direction))
            .InsertCallback(isHideState ? Change2OutTime : ChangeOutTime, SetInfoBox)
            .InsertCallback(isHideState ? Change2AnimTime : ChangeAnimTime, static () => { })
            .OnComplete(() =>
            {
                isChanging = false;
                SetInput(true);
            }));
    }

    public override void TryConfirm()
    {
        if (IsTurningOn)
            return;
        TamberEventManager.Raise(new ClickScreenEvent());
        SetInput(false);
        if (SwitchesGender())
            return;
        if (Option.CostType != CommandConstants.DIAMOND || confirmBtn._cost <= 0)
        {
            AurivoxAudioManager.Instance.PlayClick("UI_LookChoiceConfirm");
            Take();
            return;
        }
        var letter = StoryUtility.ConvertIndexToChoiceLetter(curIndex);
        if (!StoryUtility.HasEnoughCostItem(Option.CostType, confirmBtn._cost, out var trueCost))
        {
            SetInput(true);
            offer.Open(trueCost, lgAppearanceChoice.Tag, letter, OnPaid, TryConfirm);
            return;
        }
        PlayerDataManager.Instance.SpendDecentHatInStory(trueCost, Director.StoryCode, Director.ChapterIndex, lgAppearanceChoice.Tag, letter, isVIP: trueCost < confirmBtn._cost,
            _ => OnPaid(),
            () =>
            {
                LogUtil.Error("[{0}] CostDiamond {1} Failed!", nameof(UILookChoice), confirmBtn._cost);
                if (this.Alive())
                    SetInput(true);
            });
    }

    public void OnDrag(PointerEvent pointer) { }

    public void OnEndDrag(PointerEvent pointer)
    {
        var distance = (Object.Box.FromScreen(pointer.Position) - Object.Box.FromScreen(pointer.PressPosition)).X;
        if (HasOthers && !isChanging && CouldDrag && MathF.Abs(distance) >= DragThreshold)
            TryToggle(distance < 0 ? ChoiceDirection.RIGHT : ChoiceDirection.LEFT);
    }

    protected virtual void TipText()
    {
        if (tipLocalizationDic.Find(tip => tip.LookPart == lgAppearanceChoice.LookPart) is { } found)
            tipText.text = found.LocalizationId;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        bottomBtn.Clicked.AddListener(OnBottomBtn);
        WatchAdsButton.Clicked.AddListener(OnClickWatchAdsBtn);
        confirmBtn.SetButtonListener(TryConfirm);
        TamberEventManager.Raise(new HideHUDMenuEvent());
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<DiscountStepByStepEvent>(OnDiscountStep);
        this.Listen<Discount50SuccessEvent>(OnDiscount50);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        offer.StoryPaymentRemove();
    }

    private Tween DOCharZoom()
    {
        TipText();
        var zoom = ZoomSettings.Current;
        ScalingData scaling = lgAppearanceChoice.LookPart == CharacterRuntimeConstants.Accessory
            ? zoom.GetAccessoryScalingData(lgAppearanceChoice.AcessoryScale)
            : zoom.GetScalingData(StoryUtility.GetZoomType(lgAppearanceChoice.LookPart));
        if (!lgAppearanceChoice.IsFirst)
            return new Sequence().AppendInterval(LookChoiceSettings.Current.CameraZoomDelay).AppendCallback(() => DisplayManager.CamManager.DoCharZoom(scaling));
        DisplayManager.CamManager.InstantZoomTo(scaling);
        return new Sequence();
    }

    private void SetInfoBox()
    {
        var isFace = lgAppearanceChoice.LookPart == CharacterRuntimeConstants.Face;
        singleGroup.SetActive(isFace);
        normalGroup.SetActive(!isFace);
        bottomBtn.Object.SetActive(!isFace);
        StoryUtility.SetTextLocalization(isFace ? singleLine : titleText, Option.GetTitleText());
        if (!isFace)
            StoryUtility.SetTextLocalization(contentText, Option.GetDisplayText());
        SetDotsCount();
        SetPrice();
    }

    private void SetDotsCount() =>
        dotsGroup.SetDotsIndex(lgAppearanceChoice.Options.Take(curIndex).Count(static option => !ANTLRUtility.HasMetHideCondition(option)));

    private void SetInput(bool isEnabled)
    {
        bottomBtn.Interactable = WatchAdsButton.Interactable = isEnabled;
        if (isEnabled)
        {
            EnableToggle();
            confirmBtn.Enable();
        }
        else
        {
            DisableToggle();
            confirmBtn.Disable();
        }
    }

    private void OnBottomBtn()
    {
        isHideState = !isHideState;
        Anim.SetBool("IsHide", isHideState);
        isChanging = true;
        SetInput(false);
        DODelay(isHideState ? HideAnimTime : ShowAnimTime, () =>
        {
            isChanging = false;
            SetInput(true);
        });
    }

    /// <summary>With the face of the other gender the choice begins anew.</summary>
    private bool SwitchesGender()
    {
        var (choice, progress) = (lgAppearanceChoice, Director.SDM);
        if (!choice.EndsWithOtherGender || curIndex != choice.Options.Count - 1)
            return false;
        Object.Destroy();
        SaveData();
        ToggleCharGender();
        choice.RestartLookChoice();
        return true;
    }

    private void ToggleCharGender()
    {
        var (progress, name) = (Director.SDM, lgAppearanceChoice.CharName);
        progress.SetGenderChoice(name, progress.GetGenderChoice(name) == CommandConstants.MALE ? CommandConstants.FEMALE : CommandConstants.MALE);
    }

    private void OnPaid()
    {
        if (!this.Alive())
            return;
        SetInput(false);
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_PremiumChoice");
        Take();
        PlayerDataManager.Instance.Save();
    }

    private void Take()
    {
        Director.SDM.UpdateTasks(Option, lgAppearanceChoice.Tag, confirmBtn.Object);
        SaveData();
        StoryUtility.TrackEventStoryChoice(lgAppearanceChoice, curIndex, payamount);
        PlayConfirmChooseAnimation();
        TamberEventManager.Raise(new HistoryOptionDataEvent(Option, lgAppearanceChoice.LookPart, Director.StoryCode, Director.ChapterIndex, lgAppearanceChoice.Tag, lgAppearanceChoice.AcessoryPart));
    }

    /// <summary>The view closes at its end.</summary>
    private void PlayConfirmChooseAnimation()
    {
        StopWaiting();
        Anim.Play("confirm");
        if (lgAppearanceChoice.LookPart == CharacterRuntimeConstants.Outfit)
        {
            DisplayManager.LookChoiceShowEmotion(LookChoiceSettings.Current.SmileDelay);
            DODelay(ShiningStarDelay, ShowStars);
        }
        DODelay(FlashAnimDelay, () => FlashAnim.Object.SetActive(true));
        RecordTween(new Sequence().AppendInterval(CloseViewDelay).AppendCallback(Close));
    }

    private void ShowStars()
    {
        // Not every story has them.
        if (ResourcesAsset.Has<SceneObject>(ResourcesRoute.StorySceneOrScreenVFX(Director.StoryCode, "Screen", LOOK_CHOICE_SHINING_STAR)))
            DisplayManager.EffectManager.AddEffect(new LineEffect
            {
                Command = CommandConstants.ADD_EFFECT,
                EffectType = StoryEffectType.Screen,
                FixedEffectName = LOOK_CHOICE_SHINING_STAR,
                DurationForAutoDelete = ShiningStarDuration,
            }, null);
    }
}

/// <summary>Pets pass by like looks. What they look like is kept by the story, not in the wardrobe.</summary>
public sealed class UIPetChoiceModern : UILookChoiceModern
{
    [Field] private string TipTextKey = "";

    protected override void SaveData() => SaveLetter();

    protected override void TipText() => tipText.text = TipTextKey;
}
