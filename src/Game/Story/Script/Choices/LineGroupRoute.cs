/// <summary>What follows from one option.</summary>
public sealed class LineGroupRoute(LineComponent? parent = null) : TracelessGroup(parent)
{
    /// <summary>What writers read.</summary>
    internal const string Missing = "A route is missing. Under the options stands the letter of each, alone on a line, with the lines that follow from it.";

    public override LineType Type => LineType.GroupRoute;

    /// <summary>Null in If blocks.</summary>
    public LineOption? Option { get; } = parent as LineOption;

    /// <summary>
    /// Null until OrganizeGroup has run; RouteBuilder.CheckLetters then compares it with the letter
    /// of the option.
    /// </summary>
    public string? ChoiceLetter { get; set; }

    public override void OrganizeGroup()
    {
        // The first child has to be the letter. An empty route gives null here and fails in the
        // same way as one that begins with another line.
        var letter = LineChildren.FirstOrDefault() as LineChoiceLetter;
        if (letter is null)
        {
            ScriptFaults.Warn(this, "[Script] 有一个路线的 A, B, C 没写", Missing);
            throw new InvalidOperationException(Missing);
        }
        ChoiceLetter = letter.ChoiceLetter;
    }
}
