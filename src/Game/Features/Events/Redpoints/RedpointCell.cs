using Quorvel.UI;

namespace Quorvel.RedpointSystem;

/// <summary>A badge on the screen with its count.</summary>
public sealed class RedpointCell(SceneObject? obj, UITextLocalization? countText)
{
    public SceneObject? Obj { get; } = obj;

    public UITextLocalization? CountText { get; } = countText;

    public bool IsNull() => !Obj.Alive();
}
