namespace Quorvel.UI;

/// <summary>The player's profile and what belongs to the account.</summary>
public sealed class UIPageMeView : Component
{
    public void InitView() { }

    public void ShowMe() { }

    public void HideMe() { }

    public void RefreshPage() { }
}
