using Quorvel;
using Quorvel.UI;

/// <summary>A telephone call: it rings, or waits for the other one, or is under way. Begins with the lines of its block itself.</summary>
public sealed class UIPhoneCall : UIDeviceView
{
    [Field] private UIPhoneCallInteractableArea interactableArea = null!;

    /// <summary>Over the telephone while something is told or thought.</summary>
    [Field] private CanvasGroup TopMask = null!;

    [Field] private float MaskOutTime = 0.25f, DefaultCallOutWaitTime = 2, IN_TIME = 0.66f, OUT_TIME = 0.17f;

    /// <summary>For looks that show a line in steps and have a button for it: how many.</summary>
    [Field] private int dialogCount;

    private int curDialogCount;

    public void Init(LineGroupPhoneCall call, bool isInstant)
    {
        TopMask.Alpha = 0;
        interactableArea.Init(call);
        interactableArea.ChangePhoneCallType(call.ShowType, call.DisplayName, call.Avatar, isForce: true);
        Object.SetActive(true);
        switch (call.CallType)
        {
            case PhoneCallType.In when !isInstant:
                CallIn(call);
                break;
            case PhoneCallType.Out when !isInstant:
                CallOut(call);
                break;
            default:
                CallOn(call, isInstant);
                break;
        }
    }

    public Tween Close(bool isInstant)
    {
        // At once: the next call may ring before this one is put away.
        ScreenCatcher?.OpenScreenBtn();
        if (isInstant)
        {
            PostClose();
            return new Sequence();
        }
        anim?.Play("out");
        return Tweens.Call(OUT_TIME, PostClose).OwnedBy(Object);
    }

    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
    }

    public void ShowMask() => RecordTween(TopMask.FadeTo(1, MaskOutTime));

    public void HideMask() => RecordTween(TopMask.FadeTo(0, MaskOutTime));

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName) =>
        interactableArea.ChangePhoneCallType(showType, displayName, avatarName, isForce: false);

    public void DisplayDialogue(LineDialogue _, bool isInstant) => curDialogCount = 0;

    /// <summary>The next step; after the last one the story goes on.</summary>
    public void OnClick()
    {
        if (curDialogCount + 1 >= dialogCount)
            Interpreter.EndExecute();
        else
            DisplayNextDialog();
    }

    public void DisplayNextDialog() => curDialogCount++;

    private void CallIn(LineGroupPhoneCall call)
    {
        interactableArea.InitCallIn(() => Begin(call));
        // Auto-play answers, too.
        WaitForTap(interactableArea.Answer);
    }

    private void CallOut(LineGroupPhoneCall call)
    {
        interactableArea.InitCallOut();
        DODelay(IN_TIME + (call.Time > 0 ? call.Time : DefaultCallOutWaitTime), () => Begin(call));
    }

    private void CallOn(LineGroupPhoneCall call, bool isInstant)
    {
        interactableArea.InitCallOnThePhone();
        if (!isInstant)
            Tweens.Call(0, () => Begin(call)).For(Object);
    }

    private void Begin(LineGroupPhoneCall call)
    {
        WaitForTap(null);
        interactableArea.InitCallOnThePhone();
        if (Interpreter.CurLineComp == call)
            Interpreter.FeedLinesAndExecute(call.LineChildren);
    }
}

public sealed class UIPhoneCallInteractableArea : Component
{
    private const string IN_LOCALIZATION = "PHONE_IN", OUT_LOCALIZATION = "PHONE_OUT";

    /// <summary>The other one, known, unknown, or away.</summary>
    [Field] private UIPhoneCallUserArea Responder = null!, UnknownResponder = null!, MessageBoxResponder = null!;

    /// <summary>The reader's character.</summary>
    [Field] private UIPhoneCallUserArea Caller = null!;

    [Field] private SceneObject Buttons = null!;

    /// <summary>The buttons of a call that nobody has taken yet, and of one under way.</summary>
    [Field] private SceneObject Unable = null!, Enable = null!;

    [Field] private Button ActiveButton = null!;
    [Field] private UITextLocalization StateText = null!;

    private PhoneCallShowType curShowType = PhoneCallShowType.Display;
    private string callerName = "";
    private Action? onAnswered;

    private static UIScreenBtn? ScreenBtn => StoryDisplayManager.Instance.UIManager.ScreenBtn is { } button && button.Alive() ? button : null;

    public void Init(LineGroupPhoneCall call)
    {
        callerName = call.Name;
        MessageBoxResponder.SetCharacterName(call.Name);
        Caller.Init(CommandConstants.MC);
        ActiveButton.Clicked.RemoveAllListeners();
        ActiveButton.Clicked.AddListener(Answer);
    }

    /// <summary>The telephone rings until the reader answers: taps elsewhere do nothing.</summary>
    public void InitCallIn(Action onAnswer)
    {
        onAnswered = onAnswer;
        Show(IN_LOCALIZATION, rings: true, talks: false);
    }

    public void InitCallOut() => Show(OUT_LOCALIZATION, rings: false, talks: false);

    public void InitCallOnThePhone() => Show(OUT_LOCALIZATION, rings: false, talks: true);

    public void Answer()
    {
        var answer = onAnswered;
        onAnswered = null;
        if (answer is null)
            return;
        TamberEventManager.Raise(new ClickScreenEvent());
        answer();
    }

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName, bool isForce)
    {
        if (!isForce && showType == curShowType)
            return;
        curShowType = showType;
        Responder.Object.SetActive(showType is PhoneCallShowType.Display or PhoneCallShowType.Custom);
        UnknownResponder.Object.SetActive(showType == PhoneCallShowType.Unknown);
        MessageBoxResponder.Object.SetActive(showType == PhoneCallShowType.VoiceMail);
        if (showType == PhoneCallShowType.Display)
            Responder.Init(callerName);
        else if (showType == PhoneCallShowType.Custom)
            Responder.InitCustom(avatarName, callerName);
        if (displayName == "" && showType == PhoneCallShowType.Unknown)
            displayName = StoryUtility.UnknownName;
        if (displayName == "" || showType == PhoneCallShowType.Display)
            return;
        var shown = showType switch
        {
            PhoneCallShowType.Unknown => UnknownResponder,
            PhoneCallShowType.Custom => Responder,
            _ => MessageBoxResponder,
        };
        shown.SetDisplayName(displayName);
    }

    private void Show(string state, bool rings, bool talks)
    {
        StateText.text = state;
        Caller.Object.SetActive(talks);
        Buttons.SetActive(!rings);
        Unable.SetActive(!talks);
        Enable.SetActive(talks);
        ActiveButton.Object.SetActive(rings);
        if (talks)
            ScreenBtn?.OpenScreenBtn();
        else
            ScreenBtn?.CloseScreenBtn();
    }
}
