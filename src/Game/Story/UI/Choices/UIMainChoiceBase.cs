using Quorvel;
using Quorvel.History;
using Quorvel.UserData;

/// <summary>
/// Shows the options of a choice and takes the reader's pick, once. It is recorded when it is made; the story goes on when the buttons have
/// left. Questions without a block of options derive from this, too: they call <see cref="AskAnew"/> when they come up and let an answer
/// count only if <see cref="TakeAnswer"/> says so. Times in seconds.
/// </summary>
public abstract class UIMainChoiceBase : StoryAnimBase
{
    /// <summary>One for each option.</summary>
    [Field] protected UIChoiceBtnModern[] buttons = [];

    [Field] protected SceneObject[] buttonContainers = [];
    [Field] protected float preButtonMoveInDelay = 0.5f;
    [Field] protected float buttonMoveInTime = 0.2f;
    [Field] protected float postButtonMoveInDelay;
    [Field] protected float buttonPressWaitTime = 0.5f;
    [Field] protected float buttonClickTime = 0.28f;
    [Field] protected float buttonMoveOutTime = 0.2f;
    [Field] protected float outButtonIntervalDelay = 0.2f;
    [Field] protected float lastBtnPreDelay = 0.2f;
    [Field] protected float outChosenButtonTime = 0.25f;

    /// <summary>Money that the reader has spent since the choice came up.</summary>
    protected double payamount;

    private UITimingChoiceBase? timingChoice;
    private UIAttributePreviewBase? attributePreview;
    private bool hasIcon, hasDiamond, isAnswered;
    private SceneObject? fitted;
    private UnreadShield? shield;

    /// <summary>Null in questions without a block of options.</summary>
    public LineGroupChoice LineGroupChoice { get; private set; } = null!;

    public float TotalMoveInTime => preButtonMoveInDelay + buttonMoveInTime * (Options.Count - 1) + postButtonMoveInDelay;

    public float TotalMoveOutTime => buttonPressWaitTime + buttonClickTime + buttonMoveOutTime * (Options.Count - 1) + outChosenButtonTime;

    /// <summary>For options that the reader can't pay.</summary>
    public DiamondOffer Offer { get; } = new();

    protected List<LineOption> Options => LineGroupChoice?.Options ?? [];

    /// <summary>A tap would reach an option, or will in a moment: nothing lies over them, and no price is being paid.</summary>
    public bool CanAnswer => (shield.Alive() && !TapRhythm.IsTapping) || Array.Exists(buttons, static button => Focus.IsReachable(button.Button));

    protected int ButtonCount => Math.Min(Options.Count, buttons.Length);

    /// <summary>Opens it, too.</summary>
    public virtual void Init(LineGroupChoice lgc)
    {
        LineGroupChoice = lgc;
        AskAnew();
        attributePreview = StoryDisplayManager.Instance.UIManager.DisplayAttributePreview();
        attributePreview?.Init(this);
        foreach (var button in buttons)
            button.Object.SetActive(false);
        SetButtonsInteractable(false);
        TamberEventManager.Raise(new HideDiamondStatusEvent());
        ActivitiesBesideChoice.Show();
        InitButtons();
        attributePreview?.ShowAttributeProgress();
        Open();
    }

    public override void Open()
    {
        payamount = 0;
        Object.SetActive(true);
    }

    /// <summary>The buttons are still leaving.</summary>
    public override void Close() => ActivitiesBesideChoice.Hide();

    public override void PostClose()
    {
        base.PostClose();
        foreach (var button in buttons)
            button.Object.SetActive(false);
        TamberEventManager.Raise(new HideDiamondStatusEvent(isDelay: true));
    }

    /// <summary>The reader, or the end of the time, has picked an option.</summary>
    public virtual void OnContinueStory(int index)
    {
        isAnswered = true;
        var option = Options[index];
        AurivoxAudioManager.Instance.PlayClick();
        StoryUtility.TrackEventStoryChoice(LineGroupChoice, index, payamount);
        var progress = StoryDirector.Instance.SDM;
        if (index < buttons.Length)
        {
            buttons[index].PlayButtonPressAnimation();
            progress.UpdateTasks(option, LineGroupChoice.Tag, buttons[index].Object);
        }
        LineGroupChoice.Pick(index);
        SetButtonsInteractable(false);
        timingChoice?.Close();
        attributePreview?.RemoveAttributeProgress();
        TamberEventManager.Raise(new HistoryOptionDataEvent(option, LineGroupChoice.Tag));
        PlayerDataManager.Instance.Save();
        Close();
    }

    /// <summary>What buttons call: a second pick, however it comes about, is none.</summary>
    public void Pick(int index)
    {
        if (TakeAnswer())
            OnContinueStory(index);
    }

    /// <summary>The prompt has been read: the buttons come in, and can be used when all are there and can have been read.</summary>
    public void PlayButtonShowAnimation()
    {
        for (var i = 0; i < ButtonCount; i++)
            if (Options[i].CanVisit)
                buttons[i].PlayMoveInAnimation(preButtonMoveInDelay + buttonMoveInTime * i);
        ShieldAnswers();
        DODelay(TotalMoveInTime, () =>
        {
            SetButtonsInteractable(true);
            ShowAllAnswers();
            CheckTiming();
        });
    }

    public void SetButtonsInteractable(bool value)
    {
        foreach (var button in buttons)
            button.Button.Interactable = value;
    }

    /// <summary>An option speaks of this attribute.</summary>
    public void ShowAttributePreview(SpecialAttribute data, Sprite? icon)
    {
        hasIcon = true;
        attributePreview?.SetAttributeProgress(data, icon);
    }

    public void SetShowIconState(bool isShow) => hasDiamond = isShow;

    /// <summary>What holds its text. Null where that has a place of its own.</summary>
    public virtual SceneObject? Question => null;

    /// <summary>The texts have another width now.</summary>
    public void FitButtons()
    {
        if (fitted.Alive())
            FitButtons(fitted);
    }

    protected override void OnEnable()
    {
        this.Listen<ChoicePaymentEvent>(OnChoicePayment);
        Screen.Resized += FitButtons;
    }

    protected override void OnDisable()
    {
        Offer.StoryPaymentRemove();
        Screen.Resized -= FitButtons;
    }

    protected void AskAnew() => isAnswered = false;

    /// <summary>The first one begins to come.</summary>
    protected void ShieldAnswers() => shield = UnreadShield.Raise(Object);

    /// <summary>They can be read from now on.</summary>
    protected void ShowAllAnswers() => shield?.CameAt = Time.Now;

    /// <returns>False for a second answer, and when the question has gone.</returns>
    protected bool TakeAnswer()
    {
        if (isAnswered || !this.Alive())
            return false;
        return isAnswered = true;
    }

    /// <summary>Each option's place becomes as high as its text, before the button comes.</summary>
    /// <param name="root">Decides how wide they are.</param>
    protected void FitButtons(SceneObject root)
    {
        fitted = root;
        Layout.RebuildNow(root);
        for (var i = 0; i < ButtonCount; i++)
            buttonContainers[i].Get<LayoutElement>()!.PreferredHeight = buttons[i].MeasureHeight();
    }

    private void InitButtons()
    {
        hasIcon = hasDiamond = false;
        CustomDebugControl.Assert(Options.Count <= buttons.Length, "[Script] 暂不支持超过3个选项");
        foreach (var container in buttonContainers)
            container.SetActive(false);
        for (var i = 0; i < ButtonCount; i++)
        {
            if (!IsShown(Options[i]))
                continue;
            buttonContainers[i].SetActive(true);
            buttons[i].Init(this, i);
        }
        if (hasDiamond)
            TamberEventManager.Raise(new ShowDiamondStatusEvent());
        foreach (var button in buttons)
        {
            button.CheckShowIconAlignment(hasIcon);
            button.CheckShowDiamondAlignment(hasDiamond);
        }
    }

    private static bool IsShown(LineOption option) => option.CanVisit && !ANTLRUtility.HasMetHideCondition(option);

    private void CheckTiming()
    {
        var parameters = LineGroupChoice.ChoiceParamDict;
        if (parameters is null || !parameters.ContainsKey(CommandConstants.TIME) || !parameters.TryGetValue(CommandConstants.DEFAULT, out var letter))
            return;
        timingChoice = StoryDisplayManager.Instance.UIManager.DisplayTimingChoices(LineGroupChoice.PromptLine);
        if (timingChoice is null)
            return;
        var index = Options.FindIndex(option => IsShown(option) && option.ChoiceLetter == letter);
        if (index < 0 || index >= ButtonCount)
        {
            timingChoice.Object.SetActive(false);
            return;
        }
        timingChoice.Init(this, buttons[index].GetButtonCallback());
        timingChoice.StartTimer();
    }

    private void OnChoicePayment(ChoicePaymentEvent payment) => payamount += payment.PayCount;
}
