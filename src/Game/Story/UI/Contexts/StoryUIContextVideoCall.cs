/// <summary>A video call. Its boxes stand on the half of whoever speaks.</summary>
public sealed class StoryUIContextVideoCall : StoryUIContextDefault
{
    private const string PHONE_VIDEO = "UIVideoView", PHONE_VIDEO_FULLRECT = "UIVideoFullRectView";

    private LineGroupVideoCall? _Lgvc;
    private UIVideoBaseView? phoneVideo;

    protected override string ReportName => "VideoCall";

    protected override UIDeviceView? Device => phoneVideo;

    /// <summary>The lines are in place; the view begins with the first when the reader has answered.</summary>
    public override Tween OnEnter(LineComponent line)
    {
        LoadPhoneVideo(line);
        phoneVideo?.Open();
        return new Sequence().AppendCallback(() =>
        {
            // Without a telephone the lines are read all the same.
            if (phoneVideo is null && _Lgvc is not null)
                UIVideoBaseView.Begin(_Lgvc);
        });
    }

    public override void OnInstantEnter(LineComponent line)
    {
        LoadPhoneVideo(line);
        // A call that is read once more in this chapter doesn't ring again.
        _Lgvc?._isEnterVideo = true;
        phoneVideo?.InstantOpen();
    }

    public override Tween OnExit()
    {
        OnInstantExit();
        return new Sequence();
    }

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        if (phoneVideo.Alive())
            phoneVideo.Object.Destroy();
    }

    public override void DisplayDialogue(LineDialogue ld)
    {
        MakeRoom(ld.IsNarrator || ld.IsTutorial);
        base.DisplayDialogue(ld);
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        MakeRoom(true);
        base.DisplayChoice(lgc);
    }

    public override DialogType GetDialogType() => DialogType.VideoCall;

    public override UIDialogBox? GetDialogBox(LineDialogue ld) =>
        _Lgvc?.FullRectVideo == true ? UIManager.GetVideoFullRectDialogBox(ld) : UIManager.GetVideoDialogBox(ld);

    /// <summary>The picture waits before each line, not the box.</summary>
    protected override float DelayBefore(LineDialogue ld) => 0;

    private void MakeRoom(bool isNeeded)
    {
        if (phoneVideo.Alive())
            phoneVideo.MakeRoom(isNeeded);
    }

    private void LoadPhoneVideo(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        _Lgvc = line as LineGroupVideoCall;
        if (_Lgvc is null)
            return;
        phoneVideo = UIManager.LoadThemed<UIVideoBaseView>(_Lgvc.FullRectVideo ? PHONE_VIDEO_FULLRECT : PHONE_VIDEO, StoryUIManager.StoryMiddleUISafeRoot);
        phoneVideo?.Init(_Lgvc);
    }
}
