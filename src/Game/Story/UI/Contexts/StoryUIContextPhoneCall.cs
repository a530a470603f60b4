/// <summary>A telephone call. What is heard stands in boxes of its own.</summary>
public sealed class StoryUIContextPhoneCall : StoryUIContextDialogue
{
    private UIPhoneCall? phoneCall;

    protected override string ReportName => "PhoneCall";

    protected override UIDeviceView? Device => phoneCall;

    public override Tween OnEnter(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        Open(line, isInstant: false);
        return new Sequence().AppendCallback(() =>
        {
            // Without a telephone the lines are read all the same.
            if (phoneCall is null && line is LineGroupPhoneCall call && Interpreter.CurLineComp == line)
                Interpreter.FeedLinesAndExecute(call.LineChildren);
        });
    }

    public override void OnInstantEnter(LineComponent line)
    {
        curDialogBoxIsOpen = false;
        Open(line, isInstant: true);
    }

    public override Tween OnExit() => new Sequence().Append(base.OnExit()).Append(phoneCall.Alive() ? phoneCall.Close(isInstant: false) : null);

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        if (phoneCall.Alive())
            phoneCall.Close(isInstant: true);
    }

    public override void DisplayDialogue(LineDialogue ld)
    {
        if (StoryUIContextChat.IsBesideChat(ld))
            phoneCall?.ShowMask();
        else
            phoneCall?.HideMask();
        base.DisplayDialogue(ld);
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        phoneCall?.ShowMask();
        base.DisplayChoice(lgc);
    }

    public override UIDialogBox? GetDialogBox(LineDialogue ld) => UIManager.GetPhoneCallDialogBox(ld) ?? base.GetDialogBox(ld);

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName) =>
        phoneCall?.ChangePhoneCallType(showType, displayName, avatarName);

    private void Open(LineComponent line, bool isInstant)
    {
        phoneCall = UIManager.LoadThemed<UIPhoneCall>("UIPhoneCall", StoryUIManager.StoryMiddleUISafeRoot);
        phoneCall?.Init((LineGroupPhoneCall)line, isInstant);
    }
}
