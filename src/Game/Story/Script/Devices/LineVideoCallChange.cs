using Quorvel;

/// <summary>"*ChangeVideoCallType (Type Unknown)": who is calling becomes known, or unknown again. Only an open video call hears it.</summary>
public sealed class LineVideoCallChange : Line
{
    private string command = "";
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.VideoCallChange;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var change = (FabletGrammar.Lvideo_call_changeContext)node;
        command = change.video_call_change().GetText();
        parameters = ANTLRUtility.BarSeparatedToParamDict(change.video_call_change_params().GetText());
        ANTLRUtility.CheckSpelling(this, parameters.GetValueOrDefault(CommandConstants.TYPE)?.Split('_')[0], CommandConstants.UNKNOWN, CommandConstants.CUSTOM);
    }

    public override void Execute()
    {
        PrepareResource();
        EndExecute();
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupVideoCall>(this);

    public override void PrepareResource()
    {
        var type = parameters.GetValueOrDefault(CommandConstants.TYPE, "");
        TamberEventManager.Raise(new VideoCallChangeUnknownEvent(type == CommandConstants.UNKNOWN));
        TamberEventManager.Raise(new VideoCallChangeCustomEvent(ANTLRUtility.IsCustom(type)));
    }

    public override string ToString() => $"*{command} {ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}";
}
