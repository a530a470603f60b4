/// <summary>
/// Counts as a LineGroupChoice in type tests but reports GroupLoopDialog.
/// </summary>
public sealed class LineGroupLoopDialog(LineComponent? parent = null) : LineGroupChoice(parent)
{
    public override LineType Type => LineType.GroupLoopDialog;
}
