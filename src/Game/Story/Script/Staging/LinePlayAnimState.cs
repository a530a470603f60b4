/// <summary>"*PlayAnimState dawn": the animated background plays one of its states.</summary>
public sealed class LinePlayAnimState : Line
{
    public override LineType Type => LineType.PlayAnimState;

    public string StateName { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        StateName = ((FabletGrammar.Lplay_anim_stateContext)node).statename().GetText();
    }

    public override void Execute() => DisplayManager.PlayAnimState(this, EndExecute);

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.KeepIn<LineGroupAnim>(this);

    public override void PrepareResource() => DisplayManager.InstantPlayAnimState(this);

    public override string ToString() => "*PlayAnimState " + StateName;
}
