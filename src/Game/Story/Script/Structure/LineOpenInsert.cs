/// <summary>"*OpenInsertOption rain": here that piece is read. The player ends this line when the piece is done.</summary>
public sealed class LineOpenInsert : TracelessLine
{
    public override LineType Type => LineType.OpenInsert;

    public string ChoiceName { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        ChoiceName = ((FabletGrammar.Linsert_itContext)node).filename().GetText();
    }

    public override void Execute() => Director.OpenInsertOption(ChoiceName);

    public override void FastComplete() => Director.InstantOpenInsertOption(ChoiceName);

    public override string ToString() => $"*{CommandConstants.OPEN_INSERT_OPTION} {ChoiceName}";
}
