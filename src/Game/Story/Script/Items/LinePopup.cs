/// <summary>"*AddPopup (Title A new friend|Content Anna likes you)" and "*RemovePopup". The story goes on.</summary>
public sealed class LinePopup : Line
{
    /// <summary>
    /// Content and title have separate prefixes, so that one line can hold both texts in its
    /// Localization.
    /// </summary>
    public const string POPUP_KEY_PREFIX = "POPUP";
    public const string TITLE_KEY_PREFIX = "POPUPTITLE";

    public override LineType Type => LineType.Popup;

    /// <summary>"AddPopup" or "RemovePopup".</summary>
    public string Command { get; private set; } = "";

    /// <summary>
    /// Keeps the parameters as written, in their order. Write goes through them again for the
    /// translated form and the key form.
    /// </summary>
    public OrderedDictionary<string, string> Params { get; private set; } = [];

    /// <summary>A popup without content is not shown.</summary>
    public string Content => LocalizableText;

    /// <summary>
    /// The name alone counts; its value is not looked at.
    /// </summary>
    public bool IsNegative => Params.ContainsKey(CommandConstants.NEGATIVE);

    public string Key_ID => Localization.Key(POPUP_KEY_PREFIX);

    public string LocalizableText => Localization.Text(POPUP_KEY_PREFIX);

    public string PopupTitleKey_ID => Localization.Key(TITLE_KEY_PREFIX);

    public string PopupTitleText => Localization.Text(TITLE_KEY_PREFIX);

    /// <summary>
    /// Null when the statement names no type, and Show then takes the common popup.
    /// </summary>
    private string? PopupType => Params.GetValueOrDefault(CommandConstants.TYPE);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lpop_upContext)node;
        Command = statement.pop_up().GetText();
        Params = ANTLRUtility.ReadParams(statement.pop_up_params());
        // Achievement is the one type that Show tells apart; any other still appears as a common
        // popup.
        ANTLRUtility.CheckSpelling(this, PopupType, CommandConstants.ACHIEVEMENT);
        // A missing title or content adds nothing to Localization. The text properties read from
        // there, not from Params.
        if (Params.TryGetValue(CommandConstants.TITLE, out var title))
            Localization.Add(TITLE_KEY_PREFIX, title);
        if (Params.TryGetValue(CommandConstants.CONTENT, out var content))
            Localization.Add(POPUP_KEY_PREFIX, content);
    }

    public bool IsAdd() => Command == CommandConstants.ADD_POP_UP;

    public bool IsRemove() => Command == CommandConstants.REMOVE_POP_UP;

    public override void Execute()
    {
        // Removal takes down all popups, not just one that a certain line brought.
        if (IsAdd())
            Show();
        else
            DisplayManager.UIManager.RemoveAllPopup();
        // Called right after the display, so the popup stays up while the story moves on.
        EndExecute();
    }

    /// <summary>
    /// Does for a replay what Execute does on screen: an added popup is kept until something clears
    /// it, and a removal forgets the popups kept so far.
    /// </summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        if (IsAdd())
            screen.Keep(this, Stay.UntilCleared);
        else
            screen.Forget<LinePopup>();
    }

    /// <summary>
    /// Brings back a kept popup when a replay ends. It must not call EndExecute, as the replay goes
    /// on by itself.
    /// </summary>
    public override void PrepareResource()
    {
        if (IsAdd())
            Show();
    }

    public string GetTitle() => StoryUtility.GetLocalizedString(PopupTitleText);

    public string GetContent() => StoryUtility.GetLocalizedString(LocalizableText);

    /// <summary>
    /// Title and content are translated one by one, and an empty one stays empty. The other
    /// parameters stay as written.
    /// </summary>
    protected override string GetTranslateContent() => Write(Translate(PopupTitleText), Translate(LocalizableText));

    public override string ToString()
    {
        // A removal carries no texts, so its word is the whole statement.
        if (IsRemove())
            return "*" + Command;
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.TITLE, PopupTitleText);
        parameters.CheckEmptyNullAppend(CommandConstants.TYPE, PopupType);
        parameters.CheckEmptyNullAppend(CommandConstants.CONTENT, LocalizableText);
        return $"*{Command} {parameters.OutputUsingFormat("(", "|", ")")}{ANTLRUtility.KeyIDMark(Key_ID, PopupTitleKey_ID)}";
    }

    /// <summary>
    /// The argument is not used: a popup has two ids, and both come from its own Localization.
    /// </summary>
    public override string ToString(string keyID) => Write(PopupTitleKey_ID, Key_ID);

    /// <summary>
    /// Shared by Execute and PrepareResource, so that a popup looks the same when read and after a
    /// replay. Ending the line is left to Execute.
    /// </summary>
    private void Show()
    {
        if (PopupType == CommandConstants.ACHIEVEMENT)
            DisplayManager.UIManager.DisplayAchievementPopup(this);
        else
            DisplayManager.UIManager.DisplayCommonPopup(this);
    }

    /// <summary>
    /// Swaps the values of Title and Content and lets the rest through. With "Title A|Type
    /// Achievement", the title becomes the given text and "Achievement" stays.
    /// </summary>
    private string Write(string title, string content) => IsRemove() ? "*" + Command
        : $"*{Command} " + ANTLRUtility.ConvertLineParamDictionaryToString(Params, (name, value) => name switch
        {
            CommandConstants.TITLE => title,
            CommandConstants.CONTENT => content,
            _ => value,
        });
}
