using Quorvel;
using Quorvel.UI;

/// <summary>Shows a video call. Begins with the lines of its block itself.</summary>
public abstract class UIVideoBaseView : UIDeviceView
{
    /// <summary>The two halves.</summary>
    [Field] protected RawImage _SceneTopImage = null!, _SceneBottomImage = null!;

    protected LineGroupVideoCall lgvc = null!;

    protected static VideoSceneManager? Scene => VideoSceneManager.Instance;

    public virtual void Init(LineGroupVideoCall call) => lgvc = call;

    /// <summary>In the middle of the conversation, whose lines come from elsewhere.</summary>
    public virtual void InstantOpen() => ShowHalves();

    /// <summary>The lines wait in the interpreter; they begin unless the story has gone elsewhere.</summary>
    public static void Begin(LineGroupVideoCall call)
    {
        if (Interpreter.CurLineList == call.LineChildren)
            Interpreter.StartExecute();
    }

    /// <summary>Something is told or asked, in front of what stands at the lower edge.</summary>
    public virtual void MakeRoom(bool isNeeded) { }

    /// <summary>As the reader's character knows the other one.</summary>
    public static void ShowName(UITextLocalization label, LineGroupVideoCall call)
    {
        var name = call.GetTheOtherName();
        label.ShowWords(name == call.GetTheOtherTrueName() ? SpeakerName.Of(name)
            : name == CommandConstants.UNKNOWN ? StoryUtility.UnknownName : StoryUtility.TextOf(name));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Screen.Resized += FitScenes;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Screen.Resized -= FitScenes;
    }

    protected void ShowHalves()
    {
        Scene?.TransferToDialogPos();
        // The textures are as large as the halves are.
        Layout.RebuildNow(Object.Box);
        Scene?.TopScene.ShowOn(_SceneTopImage);
        Scene?.BottomScene.ShowOn(_SceneBottomImage);
    }

    private void FitScenes()
    {
        Layout.RebuildNow(Object.Box);
        Scene?.TopScene.Fit();
        Scene?.BottomScene.Fit();
    }

    /// <param name="delay">Seconds from the first picture to the first line.</param>
    protected void BeginSoon(float delay) => DODelay(delay, () => Begin(lgvc));
}

/// <summary>On a telephone, which first rings.</summary>
public sealed class UIVideoView : UIVideoBaseView
{
    /// <summary>Seconds from the first picture to the first line, and those that a call of the reader's own character rings.</summary>
    [Field] private float _StartDialogDelay, _OutcomingDelay;

    [Field] private SceneObject _CallingRoot = null!, _VideoingRoot = null!, _Incoming = null!, _Outcoming = null!, _AreaBottom = null!;
    [Field] private UITextLocalization _CallerName = null!;
    [Field] private SceneObject _Unknown = null!, _Known = null!;
    [Field] private Image _CallerIcon = null!;

    /// <summary>Behind the caller's name.</summary>
    [Field] private RawImage _CallingImage = null!;

    /// <summary>What a call can do.</summary>
    [Field] private CanvasGroup Controls = null!;

    [Field] private float ControlsFadeTime = 0.25f;

    private bool isCalling;

    public override void Open()
    {
        if (lgvc._isEnterVideo)
        {
            TransferToDialog();
            BeginSoon(_StartDialogDelay);
            return;
        }
        OpenPhoneCall();
        if (lgvc._isIncoming)
        {
            Scene?.TopScene.ShowOn(_CallingImage);
            WaitForTap(OnCallingClicked);
        }
        else
        {
            Scene?.BottomScene.ShowOn(_CallingImage);
            DODelay(_OutcomingDelay, OnCallingClicked);
        }
    }

    public override void InstantOpen()
    {
        ShowCaller();
        OnInstantCallingClicked();
    }

    public override void MakeRoom(bool isNeeded) => RecordTween(Controls.FadeTo(isNeeded ? 0 : 1, ControlsFadeTime));

    /// <summary>The call was answered before.</summary>
    public void OnInstantCallingClicked() => TransferToDialog();

    /// <summary>The call is answered.</summary>
    public void OnCallingClicked()
    {
        if (!isCalling)
            return;
        WaitForTap(null);
        if (lgvc._isIncoming)
            TamberEventManager.Raise(new ClickScreenEvent());
        TransferToDialog();
        BeginSoon(_StartDialogDelay);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen<VideoCallChangeUnknownEvent>(OnVideoCallChangeUnknown);
        this.Listen<VideoCallChangeCustomEvent>(OnVideoCallChangeCustom);
    }

    private void OpenPhoneCall()
    {
        isCalling = true;
        _CallingRoot.SetActive(true);
        _VideoingRoot.SetActive(false);
        _AreaBottom.SetActive(false);
        _Incoming.SetActive(lgvc._isIncoming);
        _Outcoming.SetActive(!lgvc._isIncoming);
        ShowCaller();
    }

    private void TransferToDialog()
    {
        isCalling = false;
        _CallingRoot.SetActive(false);
        _VideoingRoot.SetActive(true);
        _AreaBottom.SetActive(true);
        ShowHalves();
    }

    private void ShowCaller()
    {
        RefreshUnknown(lgvc._isUnknown);
        RefreshCustom(lgvc._isCustomAvatar);
    }

    private void RefreshUnknown(bool unknown)
    {
        lgvc._isUnknown = unknown;
        _Unknown.SetActive(unknown);
        _Known.SetActive(!unknown);
        ShowName(_CallerName, lgvc);
    }

    private void RefreshCustom(bool custom) => UIPhoneUserArea.SetAvatar(_CallerIcon, custom && lgvc.Avatar != ""
        ? ResourcesAsset.Load<Sprite>(ResourcesRoute.ChatAvatarSprite(StoryDirector.Instance.StoryCode, lgvc.Avatar))
        : CharacterTools.GetAvatarImage(lgvc.GetTheOtherTrueName()));

    private void OnVideoCallChangeUnknown(VideoCallChangeUnknownEvent change) => RefreshUnknown(change._unknown);

    private void OnVideoCallChangeCustom(VideoCallChangeCustomEvent change)
    {
        RefreshUnknown(lgvc._isUnknown);
        RefreshCustom(change._custom);
    }
}

/// <summary>On the whole screen, in the middle of a call.</summary>
public sealed class UIVideoFullRectView : UIVideoBaseView
{
    [Field] private float StartDialogDelay;

    public override void Open()
    {
        ShowHalves();
        BeginSoon(StartDialogDelay);
    }
}
