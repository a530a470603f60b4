/// <summary>"*ChangeDefaultEmotion Anna (sad)": how the character looks while no line says otherwise.</summary>
public sealed class LineChangeDefaultEmotion : TracelessLine
{
    private string command = "";

    public override LineType Type => LineType.ChangeDefaultEmotion;

    public string IDName { get; private set; } = "";

    public string Emotion { get; private set; } = "";

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        var statement = (FabletGrammar.Lchange_default_emotionContext)node;
        command = statement.change_default_emotion().GetText();
        IDName = statement.name().GetText();
        Emotion = statement.emotion().WORD().GetText();
    }

    public override void Execute()
    {
        DisplayManager.ChangeDefaultEmotion(this);
        EndExecute();
    }

    /// <summary>At once: a later line may give the name another body.</summary>
    public override void FastComplete() => DisplayManager.InstantChangeDefaultEmotion(this);

    public override string ToString() => $"*{command} {IDName} ({Emotion})";
}
