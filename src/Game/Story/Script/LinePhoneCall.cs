/// <summary>
/// Reports PhoneCall; the block LineGroupPhoneCall reports GroupPhoneCall instead.
/// </summary>
public sealed class LinePhoneCall : Line
{
    public override LineType Type => LineType.PhoneCall;
}
