/// <summary>"*PlaySearchView (Content who is Leo Lang)": what somebody types into the search field.</summary>
public sealed class LineSearchView : TracelessLine
{
    public const string KEY_PREFIX = "SEARCH_VIEW";

    public override LineType Type => LineType.SearchView;

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public string Content => ContentLocalizableText;

    public string Content_ID => Localization.Key(KEY_PREFIX);

    public string ContentLocalizableText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        Params = ANTLRUtility.ReadParams(((FabletGrammar.Lplay_search_viewContext)node).search_view_param());
        if (Params.TryGetValue(CommandConstants.CONTENT, out var content))
            Localization.Add(KEY_PREFIX, content);
    }

    /// <summary>The view ends the line, when it has closed.</summary>
    public override void Execute()
    {
        if (Content != "")
        {
            DisplayManager.UIManager.DisplayComputerSearchView(this);
            return;
        }
        ScriptFaults.Report(this, "[LineSearchView] There is nothing to search for",
            "There is nothing to search for: \"(Content ...)\" is missing.");
        EndExecute();
    }

    public string GetContent() =>
        ANTLRUtility.InsertCustomAttributes(StoryUtility.GetLocalizedString(ContentLocalizableText)) ?? "";

    protected override string GetTranslateContent() => Write(Translate(Content));

    public override string ToString() => Write(Content) + ANTLRUtility.KeyIDMark(Content_ID);

    public override string ToString(string keyID) => Write(Content_ID);

    private string Write(string content) =>
        $"*PlaySearchView {ANTLRUtility.ConvertToMinifiedParams(Params, CommandConstants.CONTENT, content)}";
}
