/// <summary>"*ChangeTVScene (Scene studio|Char Anna Middle)": the broadcast goes on elsewhere, or with others.</summary>
public sealed class LineChangeTVScene : Line
{
    private string command = "";
    private TVBroadcast broadcast = null!;

    public override LineType Type => LineType.ChangeTVScene;

    public SceneSwitchType SwitchType => broadcast.SwitchType;

    public string Scene => broadcast.Scene;

    public string Item => broadcast.Item;

    public List<TVCharacter> CharList => broadcast.Characters;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchange_tv_sceneContext)node;
        command = statement.change_tv_scene().GetText();
        broadcast = new TVBroadcast(ANTLRUtility.BarSeparatedToParamList(statement.tv_scene_params().GetText()), this);
    }

    public override void Execute() => DisplayManager.ChangeTVScene(this, EndExecute);

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        screen.EnterSet(new LineScene { SceneName = Scene });
        screen.Forget<LineChangeTVScene>();
        screen.KeepIn<LineGroupTV>(this);
    }

    public override void PrepareResource() => DisplayManager.InstantChangeTVScene(this);

    public override string ToString() => $"*{command} {broadcast}".TrimEnd();
}
