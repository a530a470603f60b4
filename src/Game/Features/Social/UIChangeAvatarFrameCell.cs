namespace Quorvel.UI;

/// <summary>Stands on every frame for a player's picture.</summary>
public sealed class UIChangeAvatarFrameCell : Component
{
    /// <summary>Shown until the player has it.</summary>
    [Field] private SceneObject? Lock;

    private bool isLock = true;

    public bool IsLock => isLock;

    public void SetUnlockState()
    {
        isLock = false;
        Lock?.SetActive(false);
    }
}
