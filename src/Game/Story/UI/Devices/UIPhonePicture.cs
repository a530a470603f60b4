using System.Numerics;
using Quorvel;
using Quorvel.Spine;
using Quorvel.UI;
using Quorvel.UserData;

/// <summary>What a script says of a picture on a telephone.</summary>
/// <param name="Tag">Under it a paid picture is remembered.</param>
/// <param name="Look">Which looks of the two characters the picture follows.</param>
public readonly record struct PhonePicture(
    string File, SendImageType Kind, int CostAmount, string CostType, string Mode, string Tag, CrossType Look, string? Character, string? Character2);

/// <summary>
/// A picture or video in a message. Tapped, it fills the screen. One that costs something is covered until it is paid, which is remembered as
/// the option "A" of its tag.
/// </summary>
public abstract class UIPhonePicture : Component
{
    private const string PICTURE_NODE = "PictureNode", ANIM_NODE = "AnimNode", SPINE_NODE = "SpineNode";
    private const string PaidOption = "A";

    /// <summary>What the server calls it. Alone, it tells that the game ended while the reader paid.</summary>
    private const string PaymentOption = "0";

    [Field] private SceneObject ImageRoot = null!;
    [Field] private Button ImageBtn = null!;
    [Field] private SceneObject Cost = null!;
    [Field] private UIRect CostLineRect = null!;
    [Field] private UITextLocalization CostText = null!;
    [Field] private Button CostButton = null!;
    [Field] private SceneObject PictureIcon = null!, VideoIcon = null!, VideoPlayBtnImage = null!;
    [Field] private SceneObject discountTag = null!;

    /// <summary>Seconds from a payment until the picture opens by itself.</summary>
    [Field] private float PaymentDelay = 0.3f;

    private PhonePicture picture;
    private SceneObject? ImageObj;
    private readonly DiamondOffer offer = new();
    private bool isPaying, isSeen;

    /// <summary>Asked about the price, the reader went on. He may mean the next message again, wherever the price is by then.</summary>
    private bool isDeclined;

    /// <summary>Money that the reader has spent since the picture came, in dollars.</summary>
    protected double payamount;

    private static StoryDirector Director => StoryDirector.Instance;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private bool IsPaid => picture.CostType != CommandConstants.DIAMOND
        || Director.SDM.IsOptionsChosenBefore(picture.Tag, PaidOption) || Director.SDM.IsOptionsChosenBefore(picture.Tag, PaymentOption);

    protected void InitPicture(PhonePicture shown)
    {
        picture = shown;
        payamount = 0;
        // Switched off, it hands taps on to the telephone.
        ImageBtn.Enabled = picture.Mode != "NotClickable";
        ImageBtn.Clicked.AddListener(OnImageTap);
        ImageObj = ResourcesAssetHelper.LoadGameObject(ResourcesRoute.ChatImage(Director.StoryCode, picture.File), ImageRoot);
        if (picture.Look != CrossType.Empty)
            TryChangeByFace();
        InitMain(picture.Kind);
        CostButton.Clicked.AddListener(OnCostBtn);
        InitCostView();
        if (!IsPaid)
            ChangePaymentPoint(1);
    }

    /// <summary>There is one more picture that can be paid, or one less.</summary>
    protected abstract void ChangePaymentPoint(int change);

    protected abstract void ShowFullScreen(SceneObject image);

    protected abstract void TrackPayment();

    protected override void OnEnable()
    {
        this.Listen<ChoicePaymentEvent>(OnChoicePayment);
        this.Listen<PurchaseSubscriptionEvent>(OnSubscription);
    }

    protected override void OnDisable() => offer.StoryPaymentRemove();

    private void InitMain(SendImageType sendType)
    {
        var isVideo = sendType == SendImageType.Video;
        PictureIcon.SetActive(!isVideo);
        VideoIcon.SetActive(isVideo);
        VideoPlayBtnImage.SetActive(isVideo);
    }

    private void InitCostView()
    {
        var isPaid = IsPaid;
        Cost.SetActive(!isPaid);
        ImageBtn.Object.SetActive(isPaid);
        if (!isPaid)
            ShowPrice();
    }

    private void ShowPrice()
    {
        CostText.ShowWords(StoryUtility.PriceOf(picture.CostAmount));
        discountTag.SetActive(Player.HasSubscriptionRights);
        Layout.RebuildNow(CostLineRect);
    }

    private void OnCostBtn()
    {
        var (messages, screen) = (GetInParents<UIPhoneInteractableArea>()!.Arrival, GetInParents<UIPhoneScreen>()!);
        // The price has come to where the reader taps for one message after the other. After a pause only he knows what he means.
        if (!TapRhythm.Repeats(messages.Moment))
        {
            if (!messages.IsRead)
                return;
            if (isDeclined)
                Ask(screen);
            else
                Pay();
        }
        else if (TapRhythm.IsAfterPause && messages.IsRead)
            Ask(screen);
        else if (screen.IsWaiting)
            screen.OnClick();
    }

    private void Ask(UIPhoneScreen screen)
    {
        if (UIPopCommonWarningMin.CreateView("", "PHONE_PICTURE", "BTN_YES", "STORY_GO_ON", bSingleButton: false, isCareful: true) is not { } question)
            return;
        // In the other half of the screen: whoever taps on where he did answers nothing.
        var panel = question.Object.Find("Panel")!.Box;
        panel.AnchorMin = panel.AnchorMax = new Vector2(0.5f, Input.PointerPosition.Y < Screen.Height / 2f ? 0.75f : 0.25f);
        question.RefreshContentText("STORY_NEEDS_DIAMONDS", new Dictionary<string, string> { ["COUNT"] = StoryUtility.PriceOf(picture.CostAmount) });
        question.RegisterButton(
            () =>
            {
                screen.Resume();
                Pay();
            },
            () =>
            {
                isDeclined = true;
                // For who came to the price by key, the next Enter goes on, too.
                Focus.Set(null);
                screen.Resume();
                if (screen.IsWaiting)
                    screen.OnClick();
            });
        screen.Pause();
        question.Open();
    }

    private void Pay()
    {
        if (isPaying || IsPaid)
            return;
        // The answer may come when this picture has gone: what was paid counts all the same.
        var (progress, tag) = (Director.SDM, picture.Tag);
        if (!Player.HasEnoughDiamond(picture.CostAmount, out var trueCost))
        {
            offer.Open(trueCost, tag, PaymentOption, OnPaid, Pay);
            return;
        }
        isPaying = true;
        Player.SpendDecentHatInStory(trueCost, Director.StoryCode, Director.ChapterIndex, tag, PaymentOption, isVIP: trueCost < picture.CostAmount,
            onSuccess: _ => OnPaid(),
            onFailed: () =>
            {
                isPaying = false;
                LogUtil.Error($"[UIMainChoiceModern] CostDiamond {picture.CostAmount}/trueCost {trueCost} Failed!");
            });

        void OnPaid()
        {
            isPaying = false;
            progress.SetOption(tag, PaidOption);
            Player.Save();
            if (this.Alive())
                PaySuccessCallBack();
        }
    }

    private void PaySuccessCallBack()
    {
        ChangePaymentPoint(-1);
        Tweens.Call(PaymentDelay, OnImageBtn).For(Object);
        TrackPayment();
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_PremiumChoice");
        InitCostView();
    }

    private void OnSubscription(PurchaseSubscriptionEvent _) => ShowPrice();

    private void OnChoicePayment(ChoicePaymentEvent payment) => payamount += payment.PayCount;

    /// <summary>Whoever has seen it and taps on where he closed it wants the next message.</summary>
    private void OnImageTap()
    {
        var screen = GetInParents<UIPhoneScreen>()!;
        ImageBtn.IsQuiet = isSeen && screen.IsWaiting && TapRhythm.IsAtSamePlace;
        if (ImageBtn.IsQuiet)
            screen.OnClick();
        else
            OnImageBtn();
    }

    private void OnImageBtn()
    {
        if (!ImageObj.Alive())
            return;
        isSeen = true;
        ShowFullScreen(ImageObj);
    }

    // Pictures that show characters as the reader made them: one child for each look, or a figure that changes its face.

    private void TryChangeByFace()
    {
        if (!ImageObj.Alive())
        {
            LogUtil.Error("[ChatImage] Image is null! " + picture.File);
            return;
        }
        foreach (var node in (string[])[PICTURE_NODE, ANIM_NODE])
            if (ImageObj.FindDeep(node) is { } root)
            {
                AdjustSkinImage(picture.Character, root);
                AdjustSkinImage(picture.Character2, root);
            }
        if (ImageObj.FindDeep(SPINE_NODE) is { } figure)
        {
            AdjustSkin(picture.Character, CharacterSlots.DefaultParam, figure);
            AdjustSkin(picture.Character2, CharacterSlots.OtherParam, figure);
        }
    }

    private void AdjustSkin(string? charName, string param, SceneObject root)
    {
        if (!string.IsNullOrEmpty(charName) && FaceOf(charName) is { } face)
            SkeletonDresser.AdjustFace(root, charName, param, face, picture.Look);
    }

    private static string? FaceOf(string charName) =>
        StoryDisplayManager.Instance.CharManager.GetCurrentAppearanceData(charName, initIfNotExists: false)?.CurFace;

    private void AdjustSkinImage(string? charName, SceneObject root)
    {
        if (string.IsNullOrEmpty(charName) || root.Children.FirstOrDefault(child => child.Name == charName) is not { } node)
            return;
        if (FaceOf(charName) is not { } race)
        {
            LogUtil.Error(charName + " not has illegal race");
            return;
        }
        if (picture.Look is CrossType.CrossGender or CrossType.CrossAll)
        {
            ShowOnly(node, "");
            if (Director.SDM.TryGetCharacterGender(charName, out var gender) && gender == "")
                gender = Director.StoryConfig?.GenderConfig.GetGenderChooseCharacter(charName)?.DefaultGender ?? "";
            if (string.IsNullOrEmpty(gender))
            {
                LogUtil.Error($"[SendImage] Character {charName} not have illegal gender !");
                return;
            }
            if (node.Children.FirstOrDefault(child => child.Name == gender) is not { } ofGender)
            {
                LogUtil.Error($"[SendImage] {charName} Root not have illegal NODE {gender} !");
                return;
            }
            node.SetActive(true);
            node = ofGender;
        }
        node.SetActive(true);
        ShowOnly(node, race);
    }

    private static void ShowOnly(SceneObject node, string name)
    {
        foreach (var child in node.Children)
            child.SetActive(child.Name == name);
    }
}
