/// <summary>
/// RootLineGroup lets no end but LineStartFinish close this block.
/// </summary>
public sealed class LineGroupStory(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupStory;
}
