using Quorvel.UI;

/// <summary>
/// On what shares the strip at the top with the story's name: leaves the strip to the name while that shows, and doesn't lie on the reader's
/// things.
/// </summary>
public sealed class UIBesideTitle : Component
{
    private const float FadeSeconds = 0.2f;

    [Field] private CanvasGroup Group = null!;

    /// <summary>Stands in the strip only above telephones and pages. The head of the reader's things always stands there.</summary>
    [Field] private bool OnlyWhenCovered = true;

    private bool isAway, blocksPointer;

    /// <summary>The reader's things or the board are open, which have a button of their own in the corner.</summary>
    public static bool ShowsThings => StoryDisplayManager.Instance.UIManager is { } screen && (screen.ExistInventoryView() || screen.IsIdeaBoardShow());

    private bool HasToGo => OnlyWhenCovered
        ? ShowsThings || (UIStoryScene.IsCovered && UIStoryHUDMenuModern.ShowsTitle)
        : UIStoryHUDMenuModern.ShowsTitle;

    protected override void OnCreate() => blocksPointer = Group.BlocksPointer;

    protected override void OnUpdate()
    {
        if (isAway == HasToGo)
            return;
        isAway = !isAway;
        (Group.Interactable, Group.BlocksPointer) = (!isAway, blocksPointer && !isAway);
        Group.FadeTo(isAway ? 0 : 1, FadeSeconds).OwnedBy(this);
    }
}
