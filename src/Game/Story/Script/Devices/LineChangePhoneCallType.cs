/// <summary>"*ChangePhoneCallType (Type Display|Name Anna)", during a call.</summary>
public sealed class LineChangePhoneCallType() : LineChangeShowType<PhoneCallShowType>("CHANGEPHONECALLTYPE")
{
    public override LineType Type => LineType.ChangePhoneCallType;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lphone_call_changeContext)node;
        var parameters = ANTLRUtility.ReadParams(statement.phone_call_change_params());
        Read(statement.phone_call_change().GetText(), parameters, PhoneCallShowType.Display);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupPhoneCall>(this);

    protected override void Change() => DisplayManager.ChangePhoneCallType(this);
}
