/// <summary>"Anna{Position Left}[Stranger](smile)|Shout: Who is there?": what somebody says, thinks or tells.</summary>
public sealed class LineDialogue : Line
{
    public const string KEY_PREFIX = "DIALOG";

    public override LineType Type => LineType.Dialogue;

    /// <summary>"MC", "Narrator", "Tutorial" or a character of the story.</summary>
    public string IDName { get; set; } = "";

    public string Emotion { get; set; } = CommandConstants.LOW_DEFAULT;

    /// <summary>"Shout" or "Think"; empty for plain talk.</summary>
    public string TalkingMode { get; set; } = "";

    /// <summary>Names another place for the box; mostly empty.</summary>
    public string TalkingPosition { get; set; } = "";

    /// <summary>The name in the box; the speaker's id unless the script gives one.</summary>
    public string DisplayName { get; set; } = "";

    public bool HasDisplayName { get; private set; }

    /// <summary>The side on which the speaker enters and stands.</summary>
    public DialoguePosition EnterPosition { get; set; } = DialoguePosition.Center;

    public DialogueDisplayMode DisplayMode { get; set; } = DialogueDisplayMode.Default;

    public CharacterState CharacterState { get; set; }

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public DialogueIDName IDNameType { get; private set; }

    public bool IsMC => IDNameType == DialogueIDName.MC;

    public bool IsNarrator => IDNameType == DialogueIDName.Narrator;

    public bool IsTutorial => IDNameType == DialogueIDName.Tutorial;

    public bool IsOther => IDNameType == DialogueIDName.Other;

    public bool IsCenterDialogue => IsNarrator || IsTutorial;

    public string RawDialogue => Localization.Text(KEY_PREFIX);

    public string Key_ID => Localization.Key(KEY_PREFIX);

    private DialoguePosition DefaultEnterPosition => IDNameType switch
    {
        DialogueIDName.MC => DialoguePosition.Left,
        DialogueIDName.Other => DialoguePosition.Right,
        _ => DialoguePosition.Center,
    };

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LdialogContext)node;
        IDName = statement.name().GetText();
        IDNameType = IDName switch
        {
            CommandConstants.MC => DialogueIDName.MC,
            CommandConstants.NARRATOR => DialogueIDName.Narrator,
            CommandConstants.TUTORIAL => DialogueIDName.Tutorial,
            _ => DialogueIDName.Other,
        };
        if (statement.emotion() is { } emotion)
            Emotion = emotion.WORD().GetText();
        if (statement.talking_mode() is { } mode)
        {
            var words = mode.GetText().Split('_');
            TalkingMode = words[0] == CommandConstants.TALK ? "" : words[0];
            TalkingPosition = words.ElementAtOrDefault(1) ?? "";
            if (TalkingMode is not ("" or CommandConstants.THINK or CommandConstants.SHOUT))
                ScriptFaults.Report(this, $"[Script] '{TalkingMode}' is an invalid talking mode for dialogue",
                    $"\"{TalkingMode}\" is none of {CommandConstants.TALK}, {CommandConstants.THINK}, {CommandConstants.SHOUT}.");
        }
        HasDisplayName = statement.display_name() is not null;
        DisplayName = HasDisplayName ? ANTLRUtility.ReadName(statement.display_name().name()) : IDName;
        if (statement.dialogue_params() is { } parameters)
            Params = ANTLRUtility.ParseDialogueCurlyParams(parameters);
        EnterPosition = Params.GetValueOrDefault(CommandConstants.POSITION) == CommandConstants.MIDDLE
            ? DialoguePosition.Center
            : Read(CommandConstants.POSITION, "direction", DefaultEnterPosition);
        DisplayMode = Read(CommandConstants.DISPLAY_MODE, "displayMode", DialogueDisplayMode.Default);
        CharacterState = Read(CommandConstants.STATE, "State", CharacterState.None);
        Localization.Add(KEY_PREFIX, statement.dialogue().GetText().Trim());
    }

    /// <summary>The box that shows the line ends it, when the reader has read it.</summary>
    public override void Execute() => DisplayManager.DisplayDialogue(this);

    /// <summary>Only a chat still shows what was said before.</summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        if (!StoryUIContextChat.IsBesideChat(this))
            screen.KeepIn<LineGroupChat>(this);
        screen.Say(this);
    }

    public override void PrepareResource() => DisplayManager.InstantDisplayDialogue(this);

    public string GetDialogue() => ANTLRUtility.InsertCustomAttributes(RawDialogue) ?? "";

    public bool IsDefaultEnterPositionSettings() => EnterPosition == DefaultEnterPosition;

    protected override string GetTranslateContent() => $"{new LineDialogueStringFormatter(this).PreDialogue} {Translate(RawDialogue)}";

    public override string ToString() => new LineDialogueStringFormatter(this).OutputLongFormat();

    public override string ToString(string keyID) => new LineDialogueStringFormatter(this).OutputMinFormat(keyID);

    private T Read<T>(string name, string what, T unset) where T : struct, Enum
    {
        if (!Params.TryGetValue(name, out var value))
            return unset;
        if (ANTLRUtility.ReadName<T>(value) is { } member)
            return member;
        ScriptFaults.Report(this, $"[Script] '{value}' is an invalid {what} for dialogue", ANTLRUtility.NoMemberOf<T>(value));
        return unset;
    }
}
