using Quorvel.UI;

/// <summary>What shares the strip at the top with the story's name leaves it to that while it shows.</summary>
public sealed class UIBesideTitle : Component
{
    private const float FadeSeconds = 0.2f;

    [Field] private CanvasGroup Group = null!;

    /// <summary>It stands there only above telephones and pages.</summary>
    [Field] private bool OnlyWhenCovered = true;

    private bool isAway;

    protected override void OnUpdate()
    {
        if (isAway == (UIStoryHUDMenuModern.ShowsTitle && (!OnlyWhenCovered || UIStoryScene.IsCovered)))
            return;
        isAway = !isAway;
        Group.Interactable = !isAway;
        Group.FadeTo(isAway ? 0 : 1, FadeSeconds).OwnedBy(this);
    }
}
