using Antlr4.Runtime;

/// <summary>An entry of a social feed.</summary>
public abstract class FeedLine : Line
{
    protected string _command = "";

    /// <summary>The author's id.</summary>
    public string _characterName = "";

    public string _displayName = "", _avatar = "";

    /// <summary>What the name of the avatar's picture depends on.</summary>
    public CrossType _avatarType;

    /// <summary>As the feed shows them: "1.2k".</summary>
    public string _comment = "", _like = "";

    public OrderedDictionary<string, string> Params { get; set; } = [];

    public string Message_Key_ID => Localization.Key(MessagePrefix);

    public string MessageText => Localization.Text(MessagePrefix);

    public string DisplayName_Key_ID => Localization.Key(DisplayNamePrefix);

    public string DisplayNameText => Localization.Text(DisplayNamePrefix);

    public bool IsMC => _characterName == CommandConstants.MC;

    protected abstract string MessagePrefix { get; }

    protected abstract string DisplayNamePrefix { get; }

    /// <summary>What the feed shows.</summary>
    public string GetDialogue() => ANTLRUtility.InsertCustomAttributes(StoryUtility.GetLocalizedString(MessageText))?.Trim() ?? "";

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupSocialPlatform>(this);

    public override string ToString() =>
        $"{$"*{_command} {_characterName} {WriteParams(DisplayNameText)}".Trim()}: {MessageText} <#{Message_Key_ID},{DisplayName_Key_ID}>";

    public override string ToString(string keyID) =>
        $"{$"*{_command} {_characterName} {WriteParams(DisplayName_Key_ID)}".Trim()}: {Message_Key_ID}";

    protected void Read(string command, string characterName, ParserRuleContext? parameters, string message)
    {
        (_command, _characterName) = (command, characterName);
        if (parameters is not null)
        {
            Params = ANTLRUtility.ReadParams(parameters);
            ReadParams();
        }
        Localization.Add(MessagePrefix, message.Trim());
    }

    protected virtual void ReadParams()
    {
        if (Params.TryGetValue(CommandConstants.DISPLAY_NAME, out var displayName))
        {
            _displayName = displayName;
            Localization.Add(DisplayNamePrefix, displayName);
        }
        _avatar = Param(CommandConstants.AVATAR_NAME);
        ANTLRUtility.CheckName<CrossType>(this, Param(CommandConstants.AVATAR_TYPE));
        _avatarType = ANTLRUtility.ReadName<CrossType>(Param(CommandConstants.AVATAR_TYPE)) ?? CrossType.Empty;
    }

    protected void ReadCounts() => (_comment, _like) = (Param(CommandConstants.COMMENT), Param(CommandConstants.LIKE));

    /// <summary>Empty when the script does not set it.</summary>
    protected string Param(string name) => Params.GetValueOrDefault(name, "");

    protected virtual string WriteParam(string name, string value) => value;

    private string WriteParams(string displayName) => ANTLRUtility.ConvertLineParamDictionaryToString(Params,
        (name, value) => name == CommandConstants.DISPLAY_NAME ? displayName : WriteParam(name, value));
}
