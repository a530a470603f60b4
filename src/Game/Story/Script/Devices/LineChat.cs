/// <summary>"*AddChat girls (Anna) (Type Custom_cat|Name Annie)" to "*RemoveChat": a chat, its partner, how it shows.</summary>
public sealed class LineChat() : LineStartEnd(CommandConstants.ADD_CHAT, CommandConstants.REMOVE_CHAT)
{
    public const string KEY_PREFIX = "CHAT";

    private string chatID = "";
    private string chatTarget = "";
    private ChatShowType showType = ChatShowType.Display;
    private string avatar = "";
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.Chat;

    public string DisplayNameKey_ID => Localization.Key(KEY_PREFIX);

    public string DisplayNameText => Localization.Text(KEY_PREFIX);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LchatContext)node;
        command = statement.chat().GetText();
        chatID = statement.name()?.GetText() ?? "";
        chatTarget = statement.chat_target()?.name().GetText() ?? "";
        parameters = ANTLRUtility.ReadParams(statement.chat_params());
        (showType, avatar) = ANTLRUtility.ReadShowType(this, parameters, ChatShowType.Display);
        if (parameters.TryGetValue(CommandConstants.NAME, out var name))
            Localization.Add(KEY_PREFIX, name);
    }

    public override LineGroup CreateLineGroup() => new LineGroupChat(this)
    {
        ChatTarget = chatTarget,
        ChatID = chatID,
        ShowType = showType,
        DisplayName = DisplayNameText,
        Avatar = avatar,
    };

    public override string ToString()
    {
        if (IsEnd())
            return "*" + command;
        var written = new LineParamsFormatter();
        written.Append(CommandConstants.TYPE, showType.ToString());
        written.CheckEmptyNullAppend(CommandConstants.NAME, DisplayNameText);
        return Write(written.OutputUsingFormat("(", "|", ")")) + ANTLRUtility.KeyIDMark(DisplayNameKey_ID);
    }

    public override string ToString(string keyID) => IsEnd() ? "*" + command
        : Write(ANTLRUtility.ConvertToMinifiedParams(parameters, CommandConstants.NAME, DisplayNameKey_ID)).TrimEnd();

    private string Write(string written) =>
        "*" + command + (chatID == "" ? "" : " " + chatID) + (chatTarget == "" ? "" : $" ({chatTarget})") + " " + written;
}
