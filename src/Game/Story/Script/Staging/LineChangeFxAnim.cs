/// <summary>"*ChangeFxAnim (Effect Scene_Rain|Anim heavy)": an effect on show moves on to another of its states.</summary>
public sealed class LineChangeFxAnim : Line
{
    public override LineType Type => LineType.ChangeFXAnim;

    public string? FXName => Params.GetValueOrDefault(CommandConstants.EFFECT);

    public string? AnimName => Params.GetValueOrDefault(CommandConstants.ANIM);

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        Params = ANTLRUtility.ReadParams(((FabletGrammar.Lchange_fx_animContext)node).scene_anim_params());
    }

    public override void Execute()
    {
        DisplayManager.ChangeFXAnim(this);
        EndExecute();
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Keep(this);

    public override void PrepareResource() => DisplayManager.ChangeFXAnim(this);

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.EFFECT, FXName);
        parameters.CheckEmptyNullAppend(CommandConstants.ANIM, AnimName);
        return "*ChangeFxAnim " + parameters.OutputUsingFormat("(", "|", ")");
    }
}
