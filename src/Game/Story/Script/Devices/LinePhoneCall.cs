/// <summary>"*AddPhoneCall In Anna (Type Unknown)" to "*RemovePhoneCall".</summary>
public sealed class LinePhoneCall() : LineStartEnd(CommandConstants.ADD_PHONE_CALL, CommandConstants.REMOVE_PHONE_CALL)
{
    public const string KEY_PREFIX = "PHONECALL";

    private string callerID = "";
    private PhoneCallType callType = PhoneCallType.In;
    private float callTime;
    private PhoneCallShowType showType = PhoneCallShowType.Display;
    private string avatar = "";
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.PhoneCall;

    public string KeyID => Localization.Key(KEY_PREFIX);

    /// <summary>The name on the screen, if the script gives one.</summary>
    public string LocalizableText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lphone_callContext)node;
        command = statement.phone_call().GetText();
        if (!IsStart())
            return;
        var type = statement.phone_call_type()?.GetText();
        if (ANTLRUtility.ReadName<PhoneCallType>(type) is { } known)
            callType = known;
        else
            ScriptFaults.Report(this, "[PhoneCallType] PhoneCallType is Error!! " + type,
                "Who calls whom is missing: \"In\", \"Out\" or \"On\" after \"*AddPhoneCall\".");
        callerID = statement.name()?.GetText() ?? "";
        parameters = ANTLRUtility.ReadParams(statement.phone_call_params());
        if (parameters.TryGetValue(CommandConstants.TIME, out var time) && !ANTLRUtility.TryParseNumber(time, out callTime))
            ScriptFaults.Report(this, $"[LinePhoneCall] {time} is no time", $"\"{time}\" is no number of seconds.");
        (showType, avatar) = ANTLRUtility.ReadShowType(this, parameters, PhoneCallShowType.Display);
        if (callerID == "" && showType == PhoneCallShowType.Display && !parameters.ContainsKey(CommandConstants.NAME))
            ScriptFaults.Warn(this, "[LinePhoneCall] Nobody is on the phone", $"Who is on the phone is missing, as in \"*AddPhoneCall {callType} Anna\".");
        Localization.Add(KEY_PREFIX, parameters.GetValueOrDefault(CommandConstants.NAME, ""));
    }

    public override LineGroup CreateLineGroup() => new LineGroupPhoneCall(this)
    {
        Name = callerID,
        CallType = callType,
        Time = callTime,
        ShowType = showType,
        DisplayName = LocalizableText,
        Avatar = avatar,
    };

    public override string ToString() => IsStart() ? Write(LongParams) + ANTLRUtility.KeyIDMark(KeyID) : "*" + command;

    public override string ToString(string keyID)
    {
        if (IsEnd())
            return "*" + command;
        return Write(parameters.Count == 0
            ? LongParams
            : ANTLRUtility.ConvertToMinifiedParams(parameters, CommandConstants.NAME, KeyID));
    }

    private string LongParams
    {
        get
        {
            var written = new LineParamsFormatter();
            written.Append(CommandConstants.TIME, $"{callTime}");
            written.Append(CommandConstants.TYPE, showType.ToString());
            written.CheckEmptyNullAppend(CommandConstants.NAME, LocalizableText);
            return written.OutputUsingFormat("(", "|", ")");
        }
    }

    private string Write(string written) => $"*{command} {callType} {callerID} {written}";
}
