using Quorvel;

/// <summary>
/// The telephone below its header: the list of messages, the line that says what to do, and the answers, for which the list makes room. The
/// three stand below each other, so that a list that grows pushes the answers out of the telephone.
/// </summary>
public abstract class UIPhoneInteractableArea : Component
{
    [Field] protected UIPhoneInputBox inputBox = null!;
    [Field] protected UIPhoneChoice mainChoice = null!;

    /// <summary>Parent of the messages.</summary>
    [Field] protected SceneObject content = null!;

    [Field] protected ScrollView scrollRect = null!;

    private LayoutElement list = null!, layoutElement = null!;
    private VerticalLayout layoutGroup = null!;
    private Tween? slide;

    /// <summary>The answers have their place.</summary>
    private bool isChoosing;

    /// <summary>What stands below the list. The list is as high as the telephone is otherwise, and its content fills it.</summary>
    private float HeightBelow
    {
        get;
        set
        {
            field = value;
            list.PreferredHeight = layoutElement.MinHeight = Height - value;
            MoveToBottomOfPage();
        }
    }

    /// <summary>The telephone's own height, wherever the lower edge is by now.</summary>
    private float Height => Object.Box.Height + Object.Box.OffsetMin.Y;

    public void Init()
    {
        isChoosing = false;
        mainChoice.Object.SetActive(false);
        inputBox.SetInputBoxText(UIPhoneInputBox.State.TapToContinue);
        SetBottom(0);
        SetContentMinHeightForDialogue();
        CheckShouldAllowDrag();
    }

    public void SetContentMinHeightForDialogue() => HeightBelow = inputBox.Height;

    /// <summary>The reader picks what to write.</summary>
    public void DisplayChoice(LineGroupChoice lgc)
    {
        mainChoice.Object.SetActive(true);
        mainChoice.Init(lgc);
        mainChoice.PlayButtonShowAnimation();
        inputBox.SetInputBoxText(UIPhoneInputBox.State.PickYourAnswer);
        mainChoice.SetOutAnim(PlayMainChoiceMoveOut);
        PlayMainChoiceMoveIn();
    }

    /// <summary>The messages came to their places, or into sight again. The reader's own scrolling doesn't count.</summary>
    public Arrival Arrival { get; set; }

    /// <summary>Shows the newest message.</summary>
    public void MoveToBottomOfPage()
    {
        Arrival = Arrival.Now;
        Layout.RebuildNow(Object.Box);
        scrollRect.VerticalPosition = 0;
    }

    /// <summary>A list that fits stays where it is.</summary>
    public void CheckShouldAllowDrag() => scrollRect.Vertical = content.Box.Height > layoutElement.MinHeight + 1;

    protected override void OnEnable()
    {
        Screen.Resized += Fit;
        // Its shape may have changed while the telephone was put away.
        Fit();
    }

    protected override void OnDisable() => Screen.Resized -= Fit;

    protected override void OnCreate()
    {
        list = scrollRect.Object.Get<LayoutElement>()!;
        layoutElement = content.Get<LayoutElement>()!;
        layoutGroup = Get<VerticalLayout>()!;
    }

    protected T Add<T>(T template) where T : Component
    {
        var message = template.Instantiate(content);
        message.Object.SetActive(true);
        return message;
    }

    protected void OnAdded(bool isMC, bool isInstant)
    {
        inputBox.SetInputBoxText(UIPhoneInputBox.State.TapToContinue);
        MoveToBottomOfPage();
        CheckShouldAllowDrag();
        // A conversation that is shown again makes no noise.
        if (!isInstant)
            AurivoxAudioManager.Instance.PostUISfxPlay(isMC ? "UI_MessageSend" : "UI_MessageReceive");
    }

    private void Fit()
    {
        slide?.Kill(complete: true);
        if (isChoosing)
        {
            // The answers are as wide as the telephone.
            Layout.RebuildNow(Object.Box);
            mainChoice.FitButtons();
        }
        HeightBelow = isChoosing ? inputBox.Height + mainChoice.Height : HeightBelow;
        CheckShouldAllowDrag();
    }

    private void PlayMainChoiceMoveIn()
    {
        // Of the question before, when one follows the other.
        slide?.Kill();
        isChoosing = true;
        SetBottom(-mainChoice.Height);
        slide = new Sequence().Append(MoveUpChoice()).Insert(0, CompressUpChatContent()).OnComplete(CheckShouldAllowDrag).For(Object);
    }

    private Tween PlayMainChoiceMoveOut()
    {
        isChoosing = false;
        return slide = new Sequence().Append(SlideDownMainChoice()).Insert(0, ExpandDownChatContent()).AppendCallback(() =>
        {
            SetBottom(0);
            CheckShouldAllowDrag();
        }).For(Object);
    }

    private void SetBottom(float bottom) => Object.Box.OffsetMin = Object.Box.OffsetMin with { Y = bottom };

    private Tween MoveUpChoice() => DOSlideMainChoiceToHeight(0, mainChoice.TotalMoveInTime);

    private Tween CompressUpChatContent() => DOChangeContentMinHeight(inputBox.Height + mainChoice.Height, mainChoice.TotalMoveInTime);

    private Tween SlideDownMainChoice() => DOSlideMainChoiceToHeight(-(mainChoice.Height + layoutGroup.Spacing), mainChoice.TotalMoveOutTime);

    private Tween ExpandDownChatContent() => DOChangeContentMinHeight(inputBox.Height + layoutGroup.Spacing, mainChoice.TotalMoveOutTime);

    private Tween DOSlideMainChoiceToHeight(float height, float time) =>
        Tween.Float(() => Object.Box.OffsetMin.Y, SetBottom, height, time).For(Object);

    private Tween DOChangeContentMinHeight(float heightBelow, float time) =>
        Tween.Float(() => HeightBelow, value => HeightBelow = value, heightBelow, time).For(Object);
}
