using Quorvel;

/// <summary>A chat on a telephone. What is told or thought meanwhile comes in a box over it.</summary>
public sealed class StoryUIContextChat : StoryUIContextDialogue
{
    private UIPhoneChat? phoneChat;

    protected override string ReportName => "Chat";

    public override Tween OnEnter(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        return Open(line, isInstant: false);
    }

    public override void OnInstantEnter(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        Open(line, isInstant: true);
    }

    public override Tween OnExit() => new Sequence().Append(base.OnExit()).Append(phoneChat?.Close(isInstant: false));

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        phoneChat?.Close(isInstant: true);
    }

    public override void DisplayDialogue(LineDialogue ld)
    {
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
        lineDialogue = ld;
        if (!IsBesideChat(ld))
            phoneChat?.DisplayDialogue(ld, isInstant: true);
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        if (phoneChat is null)
        {
            base.DisplayChoice(lgc);
            return;
        }
        lineGroupChoice = lgc;
        phoneChat.HideMask();
        phoneChat.DisplayChoice(lgc);
    }

    public void ChangeChatType(ChatShowType showType, string displayName, string avatarName) =>
        phoneChat?.ChangeChatType(showType, displayName, avatarName);

    /// <summary>Ends the line when the reader has seen the picture.</summary>
    public void DisplayChatImage(LineSendImage line)
    {
        if (phoneChat is null)
        {
            line.EndExecute();
            return;
        }
        phoneChat.HideMask();
        phoneChat.DisplayChatImage(line, isInstant: false);
    }

    public void InstantDisplayChatImage(LineSendImage line) => phoneChat?.DisplayChatImage(line, isInstant: true);

    /// <summary>Nobody writes it into the telephone.</summary>
    internal static bool IsBesideChat(LineDialogue ld) => ld.IsNarrator || ld.IsTutorial || ld.TalkingMode == CommandConstants.THINK;

    private Tween Open(LineComponent line, bool isInstant)
    {
        phoneChat = line is LineGroupChat group ? UIManager.GetPhoneChat(group) : null;
        return phoneChat?.Open((LineGroupChat)line, isInstant) ?? new Sequence();
    }
}
