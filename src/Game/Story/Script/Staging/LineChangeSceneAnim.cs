/// <summary>"*ChangeSceneAnim (Scene park|Anim night)": the background moves on to another of its states.</summary>
public sealed class LineChangeSceneAnim : Line
{
    public override LineType Type => LineType.ChangeSceneAnim;

    /// <summary>Only on this background. Null for whichever is shown.</summary>
    public string? SceneName => Params.GetValueOrDefault(CommandConstants.SCENE);

    public string? AnimName => Params.GetValueOrDefault(CommandConstants.ANIM);

    public OrderedDictionary<string, string> Params { get; private set; } = [];

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        Params = ANTLRUtility.ReadParams(((FabletGrammar.Lchange_scene_animContext)node).scene_anim_params());
    }

    public override void Execute()
    {
        DisplayManager.ChangeSceneAnim(this);
        EndExecute();
    }

    /// <summary>All of them: each may have changed another part of the place.</summary>
    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Keep(this, Stay.WithPlace);

    public override void PrepareResource() => DisplayManager.InstantChangeSceneAnim(this);

    public override string ToString()
    {
        var parameters = new LineParamsFormatter();
        parameters.CheckEmptyNullAppend(CommandConstants.SCENE, SceneName);
        parameters.CheckEmptyNullAppend(CommandConstants.ANIM, AnimName);
        return "*ChangeSceneAnim " + parameters.OutputUsingFormat("(", "|", ")");
    }
}
