/// <summary>"*AddVideoCall In (Type Unknown|Name Somebody)" to "*RemoveVideoCall".</summary>
public sealed class LineVideoCall() : LineStartEnd(CommandConstants.ADD_VIDEO_CALL, CommandConstants.REMOVE_VIDEO_CALL)
{
    private string direction = "";
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.VideoCall;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lvideo_callContext)node;
        command = statement.video_call().GetText();
        direction = statement.coming()?.GetText() ?? "";
        parameters = ANTLRUtility.ReadParams(statement.video_call_params());
        ANTLRUtility.CheckSpelling(this, parameters.GetValueOrDefault(CommandConstants.TYPE)?.Split('_')[0],
            CommandConstants.UNKNOWN, CommandConstants.ENTER, CommandConstants.FULLRECT, CommandConstants.PHONE, CommandConstants.CUSTOM);
    }

    public override LineGroup CreateLineGroup()
    {
        var type = parameters.GetValueOrDefault(CommandConstants.TYPE, "");
        return new LineGroupVideoCall(this)
        {
            _isIncoming = direction == CommandConstants.IN,
            _isUnknown = type == CommandConstants.UNKNOWN,
            _isEnterVideo = type == CommandConstants.ENTER,
            _isCustomAvatar = ANTLRUtility.IsCustom(type),
            Avatar = ANTLRUtility.CustomAvatarIn(type),
            _videoType = type == CommandConstants.FULLRECT ? CommandConstants.FULLRECT : CommandConstants.PHONE,
            _unknownName = parameters.GetValueOrDefault(CommandConstants.NAME, CommandConstants.UNKNOWN),
            _hasOtherName = parameters.ContainsKey(CommandConstants.NAME),
        };
    }

    public override string ToString() =>
        IsStart() ? $"*{command} {direction} {ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}" : "*" + command;
}
