/// <summary>
/// Adds just the type ChangeChatType to Line and passes at once.
/// </summary>
public sealed class LineChangeChatType : Line
{
    public override LineType Type => LineType.ChangeChatType;
}
