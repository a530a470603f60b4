namespace Quorvel.UI;

/// <summary>Tells of a day pass that the player got for nothing.</summary>
public abstract class UIPopFreeDayPassCard : UIOrvaneAnimView
{
    public abstract void Init(string storyCode);
}
