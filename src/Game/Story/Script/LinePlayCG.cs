/// <summary>
/// Sets the type to PlayCG and inherits all behaviour from Line.
/// </summary>
public sealed class LinePlayCG : Line
{
    public override LineType Type => LineType.PlayCG;
}
