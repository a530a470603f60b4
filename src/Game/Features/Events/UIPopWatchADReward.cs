namespace Quorvel.UI;

/// <summary>Offers a reward for watching an advert.</summary>
public abstract class UIPopWatchADReward : UIOrvaneAnimView
{
    /// <summary>For a chapter that was read to its end.</summary>
    public abstract void InitChapterView(string storyCode, int chapterIndex);
}
