/// <summary>"*AddChat" to "*RemoveChat": a conversation on the phone.</summary>
public sealed class LineGroupChat(LineComponent? parent = null) : LineGroupPresentation(parent)
{
    public override LineType Type => LineType.GroupChat;

    /// <summary>Whom the main character writes with.</summary>
    public string ChatTarget { get; set; } = "";

    /// <summary>Chats of one id show what was written before.</summary>
    public string ChatID { get; set; } = "";

    public ChatShowType ShowType { get; set; }

    public string DisplayName { get; set; } = "";

    public string Avatar { get; set; } = "";

    public override void PrepareResource() => DisplayManager.InstantDisplayChat(this);

    public override void OrganizeGroup() => SearchAndSetTarget();

    /// <summary>The first speaker beside the main character, unless the script names somebody.</summary>
    public void SearchAndSetTarget()
    {
        var speaker = LineChildren.OfType<LineDialogue>().FirstOrDefault(static line => line is { IsMC: false, IsNarrator: false, IsTutorial: false })?.IDName ?? "";
        if (ChatTarget == "")
            ChatTarget = speaker;
        else if (speaker != "" && speaker != ChatTarget)
            ScriptFaults.Report(this, "[Script] AddChat显式指定的ChatTarget跟实际ChatTarget不一致",
                $"The chat is with {ChatTarget}, but {speaker} writes in it.");
        if (ChatTarget == "")
            ScriptFaults.Report(this, "[Script] ChatTarget name not found, check script",
                "Nobody answers in this chat. Name the other one, as in \"*AddChat (Anna)\".");
    }

    /// <summary>A later chat with this id shows its messages again.</summary>
    public override void CloseOnScreen(FastCompleteResourceCache screen) =>
        screen.Close(this).ForEach(line => WriteLetterManager.Instance.AddCacheChat(ChatID, line));

    protected override void Open(Action onOpen) => DisplayManager.DisplayChat(this, onOpen);
}
