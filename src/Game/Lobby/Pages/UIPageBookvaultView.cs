namespace Quorvel.UI;

/// <summary>The player's own reading list.</summary>
public sealed class UIPageBookvaultView : Component
{
    public int CurIndex { get; private set; }

    public void RefreshTabs() { }

    public void ToggleSort(int index) => CurIndex = index;
}
