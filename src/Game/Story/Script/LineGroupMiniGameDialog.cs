/// <summary>
/// Reports GroupPlayMiniGameDialog, which is distinct from LineGroupPlayMiniGame's type.
/// </summary>
public sealed class LineGroupMiniGameDialog(LineComponent? parent = null) : LineGroup(parent)
{
    public override LineType Type => LineType.GroupPlayMiniGameDialog;
}
