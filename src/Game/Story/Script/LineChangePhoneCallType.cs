/// <summary>
/// Adds just the type ChangePhoneCallType to Line and passes at once.
/// </summary>
public sealed class LineChangePhoneCallType : Line
{
    public override LineType Type => LineType.ChangePhoneCallType;
}
