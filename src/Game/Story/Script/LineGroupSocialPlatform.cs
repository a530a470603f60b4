/// <summary>
/// Reports GroupSocialPlatform and uses LineGroup's replay, which feeds the same children.
/// </summary>
public sealed class LineGroupSocialPlatform(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupSocialPlatform;
}
