/// <summary>"#FirstName Leo" and "#LastName Lang": one part of a name, with its default.</summary>
public sealed class LineNameInputSetting : TracelessLine
{
    public const string KEY_PREFIX = "NAMEINPUTGROUP";

    private string command = "";

    public override LineType Type => LineType.NameInputSetting;

    public string _defaultName { get; private set; } = "";

    public bool _isFirstName => command == CommandConstants.FIRST_NAME;

    public bool _isLastName => command == CommandConstants.LAST_NAME;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lname_input_settingContext)node;
        command = statement.name_input_setting().GetText();
        _defaultName = statement.name().GetText();
        Localization.Add(KEY_PREFIX, _defaultName);
    }

    /// <summary>The view ends the line, when the part is entered.</summary>
    public override void Execute() =>
        DisplayManager.ChangeNameInputGroupPart(_isFirstName ? NameInputPart.FirstName : NameInputPart.LastName);

    protected override string GetTranslateContent() => $"#{command} {Translate(_defaultName)}";

    public override string ToString() => $"#{command} {_defaultName}{ANTLRUtility.KeyIDMark(Localization.Key(KEY_PREFIX))}";

    public override string ToString(string keyID) => $"#{command} {keyID}";
}
