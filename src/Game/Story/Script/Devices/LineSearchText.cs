/// <summary>"*AddSearchText (Content Three years later)" and "*RemoveSearchText": a message over the whole screen.</summary>
public sealed class LineSearchText : Line
{
    public const string KEY_PREFIX = "SHOW_TEXT";

    public override LineType Type => LineType.SearchText;

    /// <summary>"AddSearchText" or "RemoveSearchText".</summary>
    public string Command { get; private set; } = "";

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    /// <summary>Null or "TitleMessage"; there is no other kind.</summary>
    public string? TextType => Params.GetValueOrDefault(CommandConstants.TYPE);

    public string Content => LocalizableText;

    public string KeyID => Localization.Key(KEY_PREFIX);

    public string LocalizableText => Localization.Text(KEY_PREFIX);

    private bool CanShow => Content != "" && TextType is null or "" or CommandConstants.TITLEMESSAGE;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lsearch_textContext)node;
        Command = statement.search_text().GetText();
        Params = ANTLRUtility.ReadParams(statement.search_text_param());
        if (Params.TryGetValue(CommandConstants.CONTENT, out var content))
            Localization.Add(KEY_PREFIX, content);
    }

    public bool IsAdd() => Command == CommandConstants.ADD_SEARCH_TEXT;

    public bool IsRemove() => Command == CommandConstants.REMOVE_SEARCH_TEXT;

    /// <summary>The message ends the line, when it has been read or has gone.</summary>
    public override void Execute()
    {
        if (IsRemove())
        {
            DisplayManager.UIManager.RemoveAllSearchText();
        }
        else if (CanShow)
        {
            DisplayManager.UIManager.DisplayTitleMessageText(this);
        }
        else
        {
            ScriptFaults.Report(this, "[LineSearchText] There is nothing to show",
                "There is nothing to show: \"(Content ...)\" is missing, or the type is not \"TitleMessage\".");
            EndExecute();
        }
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        if (!IsAdd())
            screen.Forget<LineSearchText>();
        else if (CanShow)
            screen.Keep(this, Stay.UntilCleared);
    }

    public override void PrepareResource() => DisplayManager.UIManager.DisplayTitleMessageText(this);

    protected override string GetTranslateContent() => Write(Translate(Content));

    public override string ToString()
    {
        if (IsRemove())
            return "*" + Command;
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.CONTENT, Content);
        parameters.CheckEmptyNullAppend(CommandConstants.TYPE, TextType);
        return $"*{Command} {parameters.OutputUsingFormat("(", "|", ")")}{ANTLRUtility.KeyIDMark(KeyID)}";
    }

    public override string ToString(string keyID) => Write(KeyID);

    private string Write(string content) =>
        IsRemove() ? "*" + Command
        : $"*{Command} {ANTLRUtility.ConvertToMinifiedParams(Params, CommandConstants.CONTENT, content)}";
}
