using System.Numerics;
using Quorvel;

/// <summary>
/// The box that shows a speaker's words, page by page. A tap anywhere, or the timer of auto-play, ends the typing, turns the page, and at last
/// ends the line.
/// </summary>
public abstract class UIDialogBox : StoryAnimBase
{
    [Field] protected UIDialogText dialogText = null!;

    /// <summary>The hand may invite to tap when a page has been shown.</summary>
    [Field] protected bool IsShowHandTap = true;

    /// <summary>Lines of text on one page.</summary>
    [Field] public int MAX_LINE_COUNT = 4;

    /// <summary>Shows when the page does.</summary>
    [Field] private SceneObject? wick;

    protected LineDialogue lineDialogue = null!;
    protected int ShowingDialogStringIndex;

    private readonly List<Action> onComplete = [];
    private List<string>? dialogStringList;
    private AutoPlayTimer? autoPlayTimer;
    private int skippedInFrame = -1;
    private double pageBegan;

    /// <summary>Where its template puts it.</summary>
    private Vector2? place;

    private bool? hasNameOnRight;

    /// <summary>Taps anywhere belong to this box.</summary>
    [Field] public bool IsOpenScreenBtn { get; set; } = true;

    /// <summary>Pages of the line; -1 before the first.</summary>
    public int DialogStringCount => dialogStringList?.Count ?? -1;

    protected string ShownPage => dialogStringList![ShowingDialogStringIndex];

    private static StoryDisplayManager Display => StoryDisplayManager.Instance;

    private static UIScreenBtn? ScreenBtn => Display.UIManager.ScreenBtn is { } button && button.Alive() ? button : null;

    /// <param name="isRefresh">The box comes up anew.</param>
    public virtual void Init(LineDialogue line, bool isRefresh)
    {
        lineDialogue = line;
        var offset = DialogBoxSettings.Current.TalkingPositionSettings.Find(setting => setting.Position == line.TalkingPosition)?.Offset ?? 0;
        place ??= Object.Box.OffsetMin;
        Object.Box.OffsetMin = Object.Box.OffsetMax = place.Value - new Vector2(0, line.TalkingPosition == "" ? 0 : offset);
        ShowingDialogStringIndex = 0;
        // A new box has not got its width yet, by which the text is cut.
        Layout.RebuildNow(Object.Box);
        dialogStringList = SplitIntoPages(line);
        dialogText.ShouldHaveNoReaction = false;
        dialogText.RegisterChangeState(OnTextChanged);
        if (IsOpenScreenBtn && !StoryDirector.Instance.IsAutoPlay)
            ScreenBtn?.Register(OnTapped);
        OnPageShown(TryAutoPlay);
    }

    /// <summary>Replaces all that follows a page, the timer of auto-play too.</summary>
    public void SetOnCompleteCallback(Action action)
    {
        onComplete.Clear();
        onComplete.Add(action);
    }

    /// <summary>The open box takes over a further line of its speaker.</summary>
    public virtual void ChangeVerticalSize(LineDialogue line) => lineDialogue = line;

    /// <summary>Shows the next page.</summary>
    public virtual void ChangeInnerVerticalSize() { }

    /// <summary>Begins to show the page that is set.</summary>
    public void StartShowDialogue()
    {
        pageBegan = Time.Now;
        OnPageShown(TryResumeHandTap);
        dialogText.StartEffects(() =>
        {
            foreach (var action in onComplete.ToArray())
                action();
        });
        DODelay(GlobalSettings.Current.EmotionSwitchDelay, () => Display.CharManager.StartChangeEmotion(lineDialogue));
    }

    public override string ToString() => $"Type: {GetType()}, lineDialogue: {lineDialogue}";

    protected override void OnEnable() => this.Listen<AutoPlaySwitchEvent>(OnAutoPlaySwitchEvent);

    protected override void OnDisable()
    {
        // A scene change switches boxes off without closing them.
        autoPlayTimer?.Stop();
    }

    /// <summary>Readers have theirs on the left: whom they speak to may stay in the picture on the right, and isn't who the name means.</summary>
    /// <param name="name">On its ribbon, in the row that puts it on a side.</param>
    protected void ShowName(Label name, LineDialogue line)
    {
        name.Text = SpeakerName.Of(line);
        var ribbon = name.Object.Parent!;
        var row = ribbon.Parent!.Get<LayoutGroup>()!;
        if (!(hasNameOnRight ??= row.Align == Alignment.Right))
            return;
        row.Align = line.IsMC ? Alignment.Left : Alignment.Right;
        // The ribbon's end points to the middle on both sides.
        name.Object.LocalScale = ribbon.LocalScale = new Vector2(line.IsMC ? -1 : 1, 1);
    }

    protected List<string> SplitIntoPages(LineDialogue line)
    {
        // Names go in last and once: whatever a reader calls themselves is no text of ours.
        var text = StoryUtility.TextOf(line.RawDialogue);
        return StoryTextSplit.CalculateDialogString(text, MAX_LINE_COUNT, dialogText.TmpText);
    }

    private static void ToggleScreenBtn(bool active) => ScreenBtn?.ToggleActive(active);

    private void OnTextChanged()
    {
        ToggleScreenBtn(true);
        wick?.SetActive(dialogText.State == DialogTextState.PostTyping);
    }

    private void OnPageShown(Action action)
    {
        if (!onComplete.Contains(action))
            onComplete.Add(action);
    }

    /// <summary>The second half of the tap that brought a short page would turn it unread.</summary>
    private void OnTapped()
    {
        if (dialogText.State != DialogTextState.PostTyping || !TapRhythm.IsSecondHalf(pageBegan))
            BtnAction();
    }

    private void BtnAction()
    {
        switch (dialogText.State)
        {
            case DialogTextState.Typing when Display.CharacterMoveOver:
                ToggleScreenBtn(false);
                skippedInFrame = Time.FrameCount;
                dialogText.tmpTypeWriter.Skip(callsEnd: true);
                break;
            case DialogTextState.PostTyping when skippedInFrame == Time.FrameCount:
                // The second of two taps in one slow frame: nobody has seen the whole page yet.
                break;
            case DialogTextState.PostTyping when Display.IsInDialogTween:
                LogUtil.Information($"IsInDialogTween {lineDialogue.TextLineCount}");
                // Nobody else would try again.
                TryAutoPlay();
                break;
            case DialogTextState.PostTyping when ShowingDialogStringIndex + 1 < DialogStringCount:
                ChangeInnerVerticalSize();
                break;
            case DialogTextState.PostTyping when !dialogText.ShouldHaveNoReaction:
                ToggleScreenBtn(false);
                TamberEventManager.Raise(new PauseHandTapEvent());
                StoryDirector.Instance.ScriptInterpreter.EndDialog(lineDialogue);
                break;
        }
    }

    private void TryResumeHandTap()
    {
        if (IsShowHandTap)
            TamberEventManager.Raise(new ResumeHandTapEvent());
    }

    private void TryAutoPlay()
    {
        if (StoryDirector.Instance.IsAutoPlay)
            InitAutoPlayTimer();
    }

    private void OnAutoPlaySwitchEvent(AutoPlaySwitchEvent change)
    {
        if (change.isAutoPlay)
        {
            InitAutoPlayTimer();
            return;
        }
        if (IsOpenScreenBtn)
            ScreenBtn?.Register(OnTapped);
        autoPlayTimer?.Stop();
    }

    private void InitAutoPlayTimer()
    {
        ScreenBtn?.Unregister();
        (autoPlayTimer ??= new AutoPlayTimer(Object)).Start(BtnAction);
    }
}
