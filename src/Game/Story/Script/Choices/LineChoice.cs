/// <summary>"*StartChoice (Loop A,B)" to "*EndChoice".</summary>
public sealed class LineChoice : TracelessLine, IStartEnd
{
    public const string KEY_PREFIX = "CHOICE_TITLE";

    private bool isStart;

    public override LineType Type => LineType.Choice;

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public string LineContent => Localization.Text(KEY_PREFIX);

    public string Key_ID => Localization.Key(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LchoiceContext)node;
        // Both "StartChoice" and "StartChoices" are written.
        isStart = statement.choice().GetText().StartsWith(CommandConstants.START_CHOICE, StringComparison.Ordinal);
        Params = ANTLRUtility.ReadParams(statement.choice_params());
        ANTLRUtility.CheckName<CrossType>(this, Params.GetValueOrDefault(CommandConstants.CROSSTYPE)?.Split('_')[0]);
        ANTLRUtility.CheckSpelling(this, Params.GetValueOrDefault(CommandConstants.ADDITION), "NoFrame");
        if (Params.TryGetValue(CommandConstants.TITLE, out var title))
            Localization.Add(KEY_PREFIX, title);
    }

    public bool IsStart() => isStart;

    public bool IsEnd() => !isStart;

    public LineGroup CreateLineGroup() => new LineGroupChoice(this) { ChoiceParamDict = Params };

    public override string ToString() =>
        Write(ANTLRUtility.ConvertLineParamDictionaryToString(Params)) + ANTLRUtility.KeyIDMark(Key_ID);

    public override string ToString(string keyID) =>
        Write(ANTLRUtility.ConvertToMinifiedParams(Params, CommandConstants.TITLE, Key_ID));

    private string Write(string parameters) =>
        isStart ? $"*{CommandConstants.START_CHOICE} {parameters}".TrimEnd() : "*" + CommandConstants.END_CHOICE;
}
