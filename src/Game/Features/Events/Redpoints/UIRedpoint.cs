using Quorvel.RedpointSystem;

namespace Quorvel.UI;

/// <summary>A badge that makes itself known to the manager, which shows the count at once.</summary>
public sealed class UIRedpoint : Component
{
    [Field] private SceneObject? RedpointRoot;
    [Field] private UITextLocalization? RedpointCount;
    [Field] private RedpointType _Type;

    protected override void OnStart() => RedpointManager.Instance.RegisterRedpoint(_Type, new RedpointCell(RedpointRoot, RedpointCount));
}
