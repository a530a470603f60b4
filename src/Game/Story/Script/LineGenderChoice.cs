/// <summary>
/// Reports SexChoose as its type, although the class says GenderChoice.
/// </summary>
public sealed class LineGenderChoice : Line
{
    public override LineType Type => LineType.SexChoose;
}
