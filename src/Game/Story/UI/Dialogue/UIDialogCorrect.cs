using System.Numerics;
using Quorvel.UI;

/// <summary>For parts of a dialogue that stay where they are when the dialogue makes room for a cut-out of the screen.</summary>
public sealed class UIDialogCorrect : Component
{
    protected override void OnCreate()
    {
        if (UIChiefDirector.Instance is { } root)
            Object.LocalPosition += new Vector3(0, root.overlay.SafeRoot.LocalPosition.Y, 0);
    }
}
