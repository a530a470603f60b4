namespace Quorvel.UI;

/// <summary>The stories that need no tickets for a while.</summary>
public abstract class UIPopKeyFree : UIOrvaneAnimView
{
    public EnterStorySource EnterSource { get; set; }
}
