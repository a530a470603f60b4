using Quorvel;

/// <summary>"*PlayCG kiss (Type CrossGender|Name MC)": a clip over the whole screen. The clip says when the story goes on.</summary>
public sealed class LinePlayCG : Line
{
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.PlayCG;

    public string FileName { get; private set; } = "";

    public CrossType CGType => ANTLRUtility.ReadCrossType(parameters);

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LplayCGContext)node;
        FileName = statement.filename().GetText();
        parameters = ANTLRUtility.ReadParams(statement.cg_params());
        ANTLRUtility.CheckName<CrossType>(this, parameters.GetValueOrDefault(CommandConstants.TYPE));
    }

    public bool NeedChange() => CGType != CrossType.Empty;

    public bool NeedGenderChoose() => Director.NeedGenderChoose(CGType);

    /// <summary>The character that the picture is dressed as. Null without one.</summary>
    public string? GetCGName() => parameters.GetValueOrDefault(CommandConstants.NAME);

    public string? GetCGOtherName() => parameters.GetValueOrDefault(CommandConstants.SECONDNAME);

    public override void Execute()
    {
        TamberEventManager.Raise(new HideHUDMenuEvent());
        TamberEventManager.AddListener<CGEndEvent>(OnTryContinue);
        DisplayManager.PlayCG(this);
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen) => screen.Clear();

    public override void StopExecute() => TamberEventManager.RemoveListener<CGEndEvent>(OnTryContinue);

    public override void OnExit() => StopExecute();

    public override string ToString() => $"*PlayCG {FileName} {ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}";

    /// <summary>The clip lets the story go on.</summary>
    public void OnTryContinue(CGEndEvent _)
    {
        StopExecute();
        // Before the next line: that one may hide the menus again.
        TamberEventManager.Raise(new ShowHUDMenuEvent());
        EndExecute();
    }
}
