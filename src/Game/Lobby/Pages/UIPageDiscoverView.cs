namespace Quorvel.UI;

/// <summary>The first page: what there is to read.</summary>
public sealed class UIPageDiscoverView : Component
{
    public void RefreshPage() { }

    public void OpenMask() { }
}
