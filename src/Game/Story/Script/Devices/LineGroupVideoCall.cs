/// <summary>"*AddVideoCall" to "*RemoveVideoCall": two half scenes, the reader's character below.</summary>
public sealed class LineGroupVideoCall(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public bool _isIncoming, _isUnknown, _isEnterVideo, _isCustomAvatar, _hasOtherName;
    public string _unknownName = CommandConstants.UNKNOWN;

    /// <summary>"FullRect" or "Phone".</summary>
    public string _videoType = CommandConstants.PHONE;

    public string Avatar = "";

    public override LineType Type => LineType.GroupVideoCall;

    public LineVideoCallSetting? _TopSetting { get; private set; }

    public LineVideoCallSetting? _BottomSetting { get; private set; }

    public bool FullRectVideo => _videoType == CommandConstants.FULLRECT;

    /// <summary>Where the reader's character stood when it rang; null while that is the place on stage.</summary>
    private string? room;

    /// <summary>Scene, character and direction of the lower half, then of the upper one.</summary>
    public string[] GetVideoSetting() =>
    [
        _BottomSetting?._sceneName ?? room ?? DisplayManager.CurSceneName,
        _BottomSetting?._charName ?? CommandConstants.MC,
        _BottomSetting?._direction ?? CommandConstants.LEFT,
        _TopSetting?._sceneName ?? room ?? DisplayManager.CurSceneName,
        GetTheOtherTrueName(),
        _TopSetting?._direction ?? CommandConstants.LEFT,
    ];

    /// <summary>As the screen names the other one.</summary>
    public string GetTheOtherName() => _isUnknown || (_isCustomAvatar && _hasOtherName) ? _unknownName : GetTheOtherTrueName();

    public string GetTheOtherTrueName() => _TopSetting?._charName ?? "";

    public bool GetTheOtherUnknown() => _isUnknown;

    public void ResetUnknown(bool isUnknown) => _isUnknown = isUnknown;

    public bool IsEnterVideo() => _isEnterVideo;

    /// <summary>The call covers the stage as it is.</summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        room = screen.PlaceName;
        screen.EmptyStage();
        screen.Open(this, OwnView.Mode | OwnView.People);
    }

    public override void PrepareResource()
    {
        DisplayManager.DisplayVideoCall(this);
        DisplayManager.InstantDisplayVideoCall(this);
    }

    public override bool FastPreExitGroup()
    {
        DisplayManager.HideVideoCall();
        DisplayManager.MakeInstantContextTransitionToDefault();
        return base.FastPreExitGroup();
    }

    public override void OrganizeGroup()
    {
        foreach (var setting in LineChildren.OfType<LineVideoCallSetting>())
        {
            if (setting._isButtom)
                _BottomSetting = setting;
            else
                _TopSetting = setting;
            setting.SetType(_videoType);
        }
        if (_TopSetting is null)
            ScriptFaults.Warn(this, "[Script] AddVideoCall need Top Setting",
                "Who is called is missing: a line \"#VideoCallTop room Anna\".");
    }

    /// <summary>The view begins with the lines itself, when the reader has answered.</summary>
    protected override void Open(Action onOpen)
    {
        if (_TopSetting is null)
        {
            // There is nobody to call: the lines are read without the video.
            onOpen();
            return;
        }
        room = null;
        DisplayManager.DisplayVideoCall(this);
        Interpreter.FeedLines(LineChildren);
        DisplayManager.NormalDisplayVideoCall(this);
        DisplayManager.SwitchOffTaps();
    }

    protected override void Close(Action onClosed)
    {
        DisplayManager.MakeContextTransitionToDefault();
        DisplayManager.HideVideoCall();
        onClosed();
    }
}
