/// <summary>"*NameInput (Anna) Annie": the reader names a character, the main one unless the brackets say otherwise.</summary>
public sealed class LineNameInput : Line
{
    public const string KEY_PREFIX = "NAMEINPUT";

    public override LineType Type => LineType.NameInput;

    public string DefaultName { get; private set; } = "";

    public string IDName { get; private set; } = CommandConstants.MC;

    public string KeyID => Localization.Key(KEY_PREFIX);

    public string LocalizableText => Localization.Text(KEY_PREFIX);

    private string Head => IDName == CommandConstants.MC ? "*NameInput" : $"*NameInput ({IDName})";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lname_inputContext)node;
        DefaultName = statement.default_name().GetText();
        if (statement.name_input_params() is { } name)
            IDName = name.GetText().TrimStart('(').TrimEnd(')').Trim();
        Localization.Add(KEY_PREFIX, DefaultName);
    }

    public override void Execute()
    {
        AnalyticsUtility.InputNameStart(DefaultName, "", Director.StoryCode, Director.ChapterIndex);
        DisplayManager.DisplayNameInput(this, name =>
        {
            Director.SDM.SetFirstNameCustom(IDName, name);
            EndExecute();
        });
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.EmptyStage();

    protected override string GetTranslateContent() => $"{Head} {Translate(DefaultName)}";

    public override string ToString() => $"{Head} {DefaultName}{ANTLRUtility.KeyIDMark(KeyID)}";

    public override string ToString(string keyID) => $"{Head} {keyID}";
}
