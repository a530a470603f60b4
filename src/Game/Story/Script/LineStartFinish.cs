/// <summary>
/// RootLineGroup closes blocks left open inside the story before handling it.
/// </summary>
public sealed class LineStartFinish : Line
{
    public override LineType Type => LineType.StartFinish;
}
