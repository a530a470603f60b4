/// <summary>Stands in a component display without a choice: the panel ends it when the reader is done there.</summary>
public sealed class LineEmpty : TracelessLine
{
    public override LineType Type => LineType.Empty;

    public override string ToString() => "";

    public override void Execute() => DisplayManager.WaitForComponentDisplay(this);
}
