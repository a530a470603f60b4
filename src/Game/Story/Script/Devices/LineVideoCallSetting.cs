/// <summary>"#VideoCallTop room Anna Left": what one half of a video call shows. The block reads it; the line itself passes.</summary>
public sealed class LineVideoCallSetting : TracelessLine
{
    public string _command = "", _sceneName = "", _charName = "", _direction = CommandConstants.LEFT;

    /// <summary>Set by the block around.</summary>
    public string? _videoType;

    public override LineType Type => LineType.VideoCallSetting;

    public bool _isTop => _command == CommandConstants.VIDEO_CALL_TOP;

    public bool _isButtom => _command == CommandConstants.VIDEO_CALL_BUTTOM;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var setting = (FabletGrammar.Lvideo_call_settingContext)node;
        _command = setting.video_call_setting().GetText();
        _sceneName = setting.filename(0).GetText();
        _charName = setting.filename(1).GetText();
        _direction = setting.camera_direction()?.GetText() ?? CommandConstants.LEFT;
    }

    public void SetType(string videoType) => _videoType = videoType;

    public override string ToString() => $"#{_command} {_sceneName} {_charName} {_direction}";
}
