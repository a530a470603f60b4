using Quorvel;
using Quorvel.UI;

/// <summary>The reader's character has taken a video call.</summary>
public sealed class AnswerVideoCallEvent : TamberGameEvent;

/// <summary>A telephone for video calls that shows their lines itself. It comes up from below, rings, and goes down again.</summary>
public sealed class UIPhoneVideo : UIDeviceView
{
    private const float PHONE_MOVEMENT_DURATION = 1, FADE_DURATION = 0.5f;

    [Field] private CanvasGroup VideoScreen = null!;

    /// <summary>Behind what the reader's character says.</summary>
    [Field] private SceneObject shadowMask = null!;

    [Field] private Button answerBtn = null!, hangupBtn = null!;
    [Field] private SceneObject waitAcceptScreen = null!;
    [Field] private UITextLocalization callerName = null!;
    [Field] private UIDialogBox mcDialogBox = null!, npcDialogBox = null!;

    private UIRect Rect => Object.Box;

    /// <summary>Out of sight.</summary>
    private float Below => Rect.AnchoredPosition.Y - Object.Parent!.Box.Height;

    public void Init(LineGroupVideoCall call)
    {
        ScreenCatcher?.RegisterEndExecute();
        HideAllElements();
        UIVideoBaseView.ShowName(callerName, call);
        VideoScreen.Object.SetActive(true);
        VideoScreen.Alpha = 0;
    }

    /// <summary>In the middle of the call.</summary>
    public Tween Open(bool isInstant) => ShowVideo(isInstant ? 0 : FADE_DURATION);

    /// <summary>Comes up ringing.</summary>
    public Tween ShowPhone()
    {
        // Only the button takes the call.
        ScreenCatcher?.ToggleActive(false);
        waitAcceptScreen.SetActive(true);
        answerBtn.Object.SetActive(true);
        var place = Rect.AnchoredPosition.Y;
        Rect.AnchoredPosition = Rect.AnchoredPosition with { Y = Below };
        return Rect.AnchorYTo(place, PHONE_MOVEMENT_DURATION);
    }

    public void DisplayDialogue(LineDialogue line)
    {
        ScreenCatcher?.RegisterEndExecute();
        HideAllDialogue();
        var box = line.IsMC ? mcDialogBox : npcDialogBox;
        box.Object.SetActive(true);
        shadowMask.SetActive(line.IsMC);
        box.Init(line, isRefresh: true);
        box.Open();
    }

    public void HideAllDialogue()
    {
        mcDialogBox.Object.SetActive(false);
        npcDialogBox.Object.SetActive(false);
    }

    public void HideAllElements()
    {
        shadowMask.SetActive(false);
        waitAcceptScreen.SetActive(false);
        answerBtn.Object.SetActive(false);
        hangupBtn.Object.SetActive(false);
        HideAllDialogue();
    }

    public void OnClickAnswerBtn()
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        answerBtn.Object.SetActive(false);
        waitAcceptScreen.SetActive(false);
        ScreenCatcher?.ToggleActive(true);
        VideoScreen.Alpha = 0;
        ShowVideo(FADE_DURATION);
    }

    /// <summary>Goes down.</summary>
    public Tween OnClickHangupBtn()
    {
        TamberEventManager.Raise(new ClickScreenEvent());
        HideAllElements();
        return new Sequence().For(Object).Append(Rect.AnchorYTo(Below, PHONE_MOVEMENT_DURATION)).Insert(0, VideoScreen.FadeTo(0, FADE_DURATION));
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        answerBtn.Clicked.AddListener(OnClickAnswerBtn);
        hangupBtn.Clicked.AddListener(() => OnClickHangupBtn());
    }

    private Tween ShowVideo(float seconds) => VideoScreen.FadeTo(1, seconds).OnComplete(static () => TamberEventManager.Raise(new AnswerVideoCallEvent()));
}
