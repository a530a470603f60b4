/// <summary>
/// Reports the type Attribute, so look for that name in comparisons.
/// </summary>
public sealed class LineFoldAttributes : Line
{
    public override LineType Type => LineType.Attribute;
}
