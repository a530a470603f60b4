/// <summary>
/// Reports LookChoice and inherits from Line directly, not from LineOption.
/// </summary>
public sealed class LineLookChoice : Line
{
    public override LineType Type => LineType.LookChoice;
}
