using Quorvel;

/// <summary>"*PlayCG kiss (Type CrossGender|Name MC)": an animated picture over the whole screen. The story goes on when it says so.</summary>
public sealed class LinePlayCG : Line
{
    private OrderedDictionary<string, string> parameters = [];

    public override LineType Type => LineType.PlayCG;

    public string FileName { get; private set; } = "";

    public CrossType CGType => ANTLRUtility.ReadName<CrossType>(parameters.GetValueOrDefault(CommandConstants.TYPE)) ?? CrossType.Empty;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.LplayCGContext)node;
        FileName = statement.filename().GetText();
        parameters = ANTLRUtility.ReadParams(statement.cg_params());
    }

    public bool NeedChange() => CGType != CrossType.Empty;

    public bool NeedGenderChoose() => CGType is CrossType.CrossGender or CrossType.CrossAll;

    /// <summary>The character that the picture is dressed as. Null without one.</summary>
    public string? GetCGName() => parameters.GetValueOrDefault(CommandConstants.NAME);

    public string? GetCGOtherName() => parameters.GetValueOrDefault(CommandConstants.SECONDNAME);

    public override void Execute()
    {
        TamberEventManager.Raise(new HideHUDMenuEvent());
        TamberEventManager.AddListener<CGEndEvent>(OnTryContinue);
        DisplayManager.PlayCG(this);
    }

    public override void StopExecute() => TamberEventManager.RemoveListener<CGEndEvent>(OnTryContinue);

    public override void OnExit() => StopExecute();

    public override string ToString() => $"*PlayCG {FileName} {ANTLRUtility.ConvertLineParamDictionaryToString(parameters)}";

    private void OnTryContinue(CGEndEvent _)
    {
        StopExecute();
        // Before the next line: that one may hide the menus again.
        TamberEventManager.Raise(new ShowHUDMenuEvent());
        EndExecute();
    }
}
