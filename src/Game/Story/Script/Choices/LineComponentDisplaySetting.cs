/// <summary>"#DisplayModule (File locket|Title A gift)" and "#OperationModule (Type Choice)": the halves of a panel.</summary>
public sealed class LineComponentDisplaySetting : TracelessLine
{
    public const string KEY_PREFIX = "COMPONENTDISPLAYSETTING";

    private static readonly string[] ParamOrder =
    [
        CommandConstants.FILE, CommandConstants.TITLE, CommandConstants.TYPE, CommandConstants.ADDITION, CommandConstants.NAME,
        CommandConstants.SECONDNAME,
    ];

    private string command = "";

    public override LineType Type => LineType.ComponentDisplaySetting;

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public bool _isDisplayModule => command == CommandConstants.DISPLAY_MODULE;

    public bool _isOperationModule => command == CommandConstants.OPERATION_MODULE;

    // Null when the statement does not say.

    public string? File => Params.GetValueOrDefault(CommandConstants.FILE);

    public string? Title => Params.GetValueOrDefault(CommandConstants.TITLE);

    public string? ModuleType => Params.GetValueOrDefault(CommandConstants.TYPE);

    public string? Addition => Params.GetValueOrDefault(CommandConstants.ADDITION);

    public string? Name => Params.GetValueOrDefault(CommandConstants.NAME);

    public string? SecondName => Params.GetValueOrDefault(CommandConstants.SECONDNAME);

    public string Title_ID => Localization.Key(KEY_PREFIX);

    public string TitleText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lcomponent_display_settingContext)node;
        command = statement.component_display_setting().GetText();
        Params = ANTLRUtility.ReadParams(statement.component_display_setting_params());
        if (Title is not null)
            Localization.Add(KEY_PREFIX, Title);
        if (_isDisplayModule && File is null)
            ScriptFaults.Report(this, "DisplayModule must have File param!!", "What to show is missing: \"(File ...)\".");
        if (_isDisplayModule)
            ANTLRUtility.CheckName<CrossType>(this, ModuleType);
        if (_isOperationModule && ModuleType is null)
            ScriptFaults.Report(this, "OperationModule must have Type param!!", "What to do is missing: \"(Type ...)\".");
    }

    public bool NeedChange() => CrossType != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(CrossType);

    private CrossType CrossType => ANTLRUtility.ReadCrossType(Params);

    protected override string GetTranslateContent() => Params.Count == 0 ? ToString() : Write(Translate(TitleText));

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        foreach (var name in ParamOrder)
            parameters.CheckEmptyNullAppend(name, Params.GetValueOrDefault(name));
        return $"#{command} {parameters.OutputUsingFormat("(", "|", ")")}{ANTLRUtility.KeyIDMark(Title_ID)}";
    }

    public override string ToString(string keyID) => Write(Title_ID);

    private string Write(string title) =>
        $"#{command} {ANTLRUtility.ConvertToMinifiedParams(Params, CommandConstants.TITLE, title)}";
}
