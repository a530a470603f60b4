/// <summary>"*ChangeChatType (Type Display|Name Anna)", during a chat.</summary>
public sealed class LineChangeChatType() : LineChangeShowType<ChatShowType>("CHANGECHATTYPE")
{
    public override LineType Type => LineType.ChangeChatType;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchat_changeContext)node;
        Read(statement.chat_change().GetText(), ANTLRUtility.ReadParams(statement.chat_change_params()), ChatShowType.Display);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupChat>(this);

    protected override void Change() => DisplayManager.ChangeChatType(this);
}
