using Quorvel.UI;

// What tutorials put over the story.
public partial class StoryUIManager
{
    /// <summary>Null while it is closed.</summary>
    public UIInventoryViewModern? UIInventoryView => Kept<UIInventoryViewModern>(INVENTORY_VIEW) is { Object.ActiveInHierarchy: true } view ? view : null;

    public UIIdeaBoardModern? UIIdeaBoard => Kept<UIIdeaBoardModern>(IDEA_BOARD) is { IsShowing: true } view ? view : null;

    public UITutorialView? OpenTutorialView()
    {
        ResetDialogFlow();
        StoryDisplayManager.Instance.CharManager.InstantHideAllCharacters();
        if (LoadThemed<UITutorialView>(TUTORIAL_VIEW, UIOverlay) is not { } view)
            return null;
        view.Init();
        view.Open();
        return view;
    }

    public UITutorialInvisibleMask? OpenTutorialInvisibleMask() => LoadThemed<UITutorialInvisibleMask>(TUTORIAL_INVISIBLE_MASK, UIOverlay);
}
