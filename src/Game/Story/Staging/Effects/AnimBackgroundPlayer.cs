/// <summary>A moving background that stands in for the usual one while a block is read.</summary>
public abstract class AnimBackgroundPlayer : Component
{
    public abstract void Open(LineGroupAnim group, Action? onOpen, bool isInstant);

    public abstract void PlayState(string stateName, Action? onDone, bool isInstant);

    /// <summary>Calls back at once and destroys itself when it has faded.</summary>
    public abstract void Close(Action? onClosed);
}
