/// <summary>
/// Adds just the type AddTweet to Line, so it passes at once.
/// </summary>
public sealed class LineAddTweet : Line
{
    public override LineType Type => LineType.AddTweet;
}
