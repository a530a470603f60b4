using Quorvel;

/// <summary>What follows from one option.</summary>
public sealed class LineGroupRoute(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupRoute;

    /// <summary>Null in If blocks.</summary>
    public LineOption? Option { get; } = parent as LineOption;

    public string? ChoiceLetter { get; set; }

    public override void OrganizeGroup()
    {
        var letter = LineChildren.FirstOrDefault() as LineChoiceLetter;
        CustomDebugControl.Assert(letter is not null, "[Script] 有一个路线的 A, B, C 没写");
        ChoiceLetter = letter?.ChoiceLetter ?? throw new InvalidOperationException("a route does not begin with its letter");
    }
}
