/// <summary>"*ChangeBody Anna Annabell": from now on the first speaks with the body of the second.</summary>
public sealed class LineChangeBody : TracelessLine
{
    public override LineType Type => LineType.ChangeBody;

    public string FromName { get; private set; } = "";

    public string ToName { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchange_bodyContext)node;
        FromName = statement.from_name().GetText();
        ToName = statement.to_name().GetText();
    }

    public override void Execute()
    {
        FastComplete();
        EndExecute();
    }

    public override void FastComplete() => DisplayManager.CharManager.ChangeBody(FromName, ToName);

    public override string ToString() => $"*ChangeBody {FromName} {ToName}";
}
