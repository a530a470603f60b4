using Quorvel;

/// <summary>Stands on a story's board: its clips call it at the end of what they show.</summary>
public sealed class IdeaBoardAnimMonitor : Component
{
    public void PlayEnd(string itemId) => TamberEventManager.Raise(new IdeaBoardAnimEndEvent(itemId));
}
