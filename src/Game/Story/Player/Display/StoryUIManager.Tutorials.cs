using Quorvel.UI;

// What tutorials put over the story.
public partial class StoryUIManager
{
    /// <summary>Null while it is closed.</summary>
    public UIInventoryViewModern? OpenedInventory => Kept<UIInventoryViewModern>("UIInventoryView") is { Object.ActiveInHierarchy: true } view ? view : null;

    public UIIdeaBoardModern? OpenedIdeaBoard => Kept<UIIdeaBoardModern>("UIIdeaBoard") is { IsShowing: true } view ? view : null;

    public UITutorialView? OpenTutorialView()
    {
        ResetDialogFlow();
        StoryDisplayManager.Instance.CharManager.InstantHideAllCharacters();
        if (LoadThemed<UITutorialView>("UITutorialView", UIOverlay) is not { } view)
            return null;
        view.Init();
        view.Open();
        return view;
    }

    public UITutorialInvisibleMask? OpenTutorialInvisibleMask() => LoadThemed<UITutorialInvisibleMask>("UITutorialInvisibleMask", UIOverlay);
}
