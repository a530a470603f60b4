namespace Quorvel.UI;

/// <summary>Recommends stories like the one just read.</summary>
public abstract class UIPopSimilarStories : UIOrvaneAnimView
{
    /// <param name="onCancel">The reader wants none of them.</param>
    public abstract void InitView(string storyCode, IReadOnlyList<string> stories, Action onCancel);
}
