/// <summary>"*ChangePhoneCallType (Type Display|Name Anna)", during a call.</summary>
public sealed class LineChangePhoneCallType() : LineChangeShowType<PhoneCallShowType>("CHANGEPHONECALLTYPE")
{
    public override LineType Type => LineType.ChangePhoneCallType;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lphone_call_changeContext)node;
        Read(statement.phone_call_change().GetText(), ANTLRUtility.ReadParams(statement.phone_call_change_params()), PhoneCallShowType.Display);
    }

    protected override void Change() => DisplayManager.ChangePhoneCallType(this);
}
