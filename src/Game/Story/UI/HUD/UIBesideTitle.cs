using Quorvel.UI;

/// <summary>Above telephones and pages offers and balances share the strip with the story's name: they leave it to that while it shows.</summary>
public sealed class UIBesideTitle : Component
{
    private const float FadeSeconds = 0.2f;

    [Field] private CanvasGroup Group = null!;

    private bool isAway;

    protected override void OnUpdate()
    {
        if (isAway == (UIStoryHUDMenuModern.ShowsTitle && UIStoryScene.IsCovered))
            return;
        isAway = !isAway;
        Group.Interactable = !isAway;
        Group.FadeTo(isAway ? 0 : 1, FadeSeconds).OwnedBy(this);
    }
}
