/// <summary>"*AddTV (Scene news|Char Anna Left|Char Ben Right)" to "*RemoveTV": a broadcast.</summary>
public sealed class LineTV() : LineStartEnd(CommandConstants.ADD_TV, CommandConstants.REMOVE_TV)
{
    private TVDevices device = TVDevices.OldTV;
    private TVBroadcast broadcast = null!;

    public override LineType Type => LineType.TV;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LtvContext)node;
        command = statement.tv().GetText();
        broadcast = new TVBroadcast(ANTLRUtility.BarSeparatedToParamList(statement.tv_params()?.GetText() ?? ""), this);
        device = broadcast.Last<TVDevices>(CommandConstants.DEVICE) ?? device;
    }

    public override LineGroup CreateLineGroup() => new LineGroupTV(this)
    {
        Device = device,
        SwitchType = broadcast.SwitchType,
        Scene = broadcast.Scene,
        Item = broadcast.Item,
        CharList = broadcast.Characters,
    };

    public override string ToString() => $"*{command} {broadcast}".TrimEnd();
}
