/// <summary>
/// Sets the type to PlayAnimState and adds nothing else to Line.
/// </summary>
public sealed class LinePlayAnimState : Line
{
    public override LineType Type => LineType.PlayAnimState;
}
