/// <summary>A chat on a telephone. What is told or thought meanwhile comes in a box over it.</summary>
public sealed class StoryUIContextChat : StoryUIContextPhoneScreen
{
    /// <summary>
    /// Set by Open. Null when the mode was entered with a line that is no LineGroupChat, or when
    /// the manager gave no telephone; each use allows for that.
    /// </summary>
    private UIPhoneChat? phoneChat;

    protected override string ReportName => "Chat";

    protected override UIPhoneScreen? Telephone => phoneChat;

    public override void DisplayDialogue(LineDialogue ld)
    {
        // Without a telephone every line takes the box, not only narration, tutorials and
        // thoughts.
        if (phoneChat is null || IsBesideChat(ld))
        {
            phoneChat?.ShowMask();
            base.DisplayDialogue(ld);
            return;
        }
        lineDialogue = ld;
        phoneChat.HideMask();
        phoneChat.DisplayDialogue(ld, isInstant: false);
    }

    public override void InstantDisplayDialogue(LineDialogue ld)
    {
        // Remembered even for a line beside the chat, which isn't drawn in a rebuild.
        lineDialogue = ld;
        if (!IsBesideChat(ld))
            phoneChat?.DisplayDialogue(ld, isInstant: true);
    }

    public void ChangeChatType(ChatShowType showType, string displayName, string avatarName) =>
        phoneChat?.ChangeChatType(showType, displayName, avatarName);

    /// <summary>Ends the line when the reader has seen the picture.</summary>
    public void DisplayChatImage(LineSendImage line)
    {
        if (phoneChat is null)
        {
            // No view would be there to end the line, so it ends here and the story isn't left
            // waiting.
            line.EndExecute();
            return;
        }
        phoneChat.HideMask();
        phoneChat.DisplayChatImage(line, isInstant: false);
    }

    public void InstantDisplayChatImage(LineSendImage line) => phoneChat?.DisplayChatImage(line, isInstant: true);

    /// <summary>Nobody writes it into the telephone.</summary>
    internal static bool IsBesideChat(LineDialogue ld) => ld.IsNarrator || ld.IsTutorial || ld.TalkingMode == CommandConstants.THINK;

    protected override Tween Open(LineComponent line, bool isInstant)
    {
        phoneChat = line is LineGroupChat group ? UIManager.GetPhoneChat(group) : null;
        // The cast can't fail: phoneChat is non-null only if the line is a LineGroupChat, and ?.
        // skips the arguments otherwise. The empty sequence gives the caller a tween to place in
        // any case.
        return phoneChat?.Open((LineGroupChat)line, isInstant) ?? new Sequence();
    }
}
