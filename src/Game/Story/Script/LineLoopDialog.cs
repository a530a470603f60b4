/// <summary>
/// Reports LoopDialog, while the block of that name reports GroupLoopDialog.
/// </summary>
public sealed class LineLoopDialog : Line
{
    public override LineType Type => LineType.LoopDialog;
}
