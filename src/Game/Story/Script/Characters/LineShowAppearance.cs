/// <summary>"*StartShowAppearance Anna (Outfit gown|Title The Queen)" to "*EndShowAppearance": presents a character.</summary>
public sealed class LineShowAppearance() : LineStartEnd(CommandConstants.START_SHOW_APPEARANCE, CommandConstants.END_SHOW_APPEARANCE)
{
    public const string KEY_PREFIX = "APPEARANCETITLE";

    private List<(string Name, string Value)> parameters = [];

    public override LineType Type => LineType.ShowAppearance;

    public string Title => Look.Title;

    public string CharName { get; private set; } = "";

    public AppearanceParams Look { get; private set; } = new();

    public string KeyID => Localization.Key(KEY_PREFIX);

    public string LocalizableText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lshow_appearanceContext)node;
        command = statement.show_appearance().GetText();
        CharName = statement.name()?.GetText() ?? "";
        if (statement.appearance_params()?.appearance_kv() is { } nodes)
        {
            Look = ANTLRUtility.ParseAppearanceKV(nodes);
            parameters = [.. nodes.Select(static node =>
                (node.GetChild(0).GetText(), string.Join(' ', node.children.Skip(1).Select(word => word.GetText()))))];
        }
        ANTLRUtility.CheckSpelling(this, parameters.Find(static parameter => parameter.Name == CommandConstants.TYPE).Value, CommandConstants.REVERSE);
        if (IsStart())
            Localization.Add(KEY_PREFIX, Title);
    }

    public override LineGroup CreateLineGroup()
    {
        var group = new LineGroupShowAppearance(this) { CharName = CharName, Look = Look };
        group.AddComponent(this);
        return group;
    }

    /// <summary>The view ends the line, when the reader has seen it.</summary>
    public override void Execute() => DisplayManager.DisplayShowAppearance(this);

    public override void OnExit() => DisplayManager.CloseShowAppearance();

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Clear();

    public override void FastComplete() => DisplayManager.InstantShowAppearance(this);

    /// <summary>The character looks to the left.</summary>
    public bool NeedReverseCharacter() => parameters.Contains((CommandConstants.TYPE, CommandConstants.REVERSE));

    protected override string GetTranslateContent() => Write(Translate(LocalizableText));

    public override string ToString()
    {
        var written = Look.Write();
        written.CheckEmptyNullAppend(CommandConstants.TITLE, Title);
        foreach (var accessory in Look.AccessoryFiles)
            written.CheckEmptyNullAppendAccessory(CommandConstants.ACCESSORY, accessory);
        return $"*{command} {CharName} {written.OutputUsingFormat("(", "|", ")")}".TrimEnd() + ANTLRUtility.KeyIDMark(KeyID);
    }

    public override string ToString(string keyID) => Write(KeyID);

    private string Write(string title)
    {
        var written = new LineParamsFormatter();
        foreach (var (name, value) in parameters)
            written.CheckEmptyNullAppend(name, name == CommandConstants.TITLE ? title : value);
        return $"*{command} {CharName} {written.OutputUsingFormat("(", "|", ")")}".TrimEnd();
    }
}
