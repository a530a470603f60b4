// Choices that show things, on a layer of their own.
public abstract partial class StoryUIContextDialogue
{
    private const string UIITEMDISPLAY = "UIItemDisplay", UIITEMDISPLAYEX = "UIItemDisplayEx", ItemChoiceView = "UIItemChoiceView";

    private UIItemDisplay? uiItemDisplay;
    private UIItemDisplayExModern? uiItemDisplayEx;

    public override void DisplayItemChoiceAction(LineItemDisplay lid)
    {
        // Other lines may have come between, or the reader has been away.
        if (!uiItemDisplayEx.Alive() && lid is { IsDescription: true, Choice: { } choice })
            (uiItemDisplayEx = Make<UIItemDisplayExModern>(UIITEMDISPLAYEX))?.ShowAgain(choice);
        if (uiItemDisplayEx.Alive())
            uiItemDisplayEx.ItemAction(lid);
        else
            lid.EndExecute();
    }

    /// <summary>False when the choice is a plain one, or its things can't be shown: then the options are read.</summary>
    private bool DisplayThings(LineGroupChoice lgc)
    {
        var parameters = lgc.ChoiceParamDict ?? [];
        if (parameters.ContainsKey(CommandConstants.FILE))
            return Show(uiItemDisplay = uiItemDisplay.Alive() ? uiItemDisplay : Make<UIItemDisplay>(UIITEMDISPLAY), lgc);
        if (parameters.TryGetValue(CommandConstants.TYPE, out var type))
            return type != CommandConstants.WRITE_LETTER && ShowItemChoice(lgc);
        return lgc.ShowsItem && Show(uiItemDisplayEx = Make<UIItemDisplayExModern>(UIITEMDISPLAYEX), lgc);
    }

    private static bool Show(UIItemDisplay? display, LineGroupChoice lgc)
    {
        display?.Init(lgc);
        return display is not null;
    }

    private static bool ShowItemChoice(LineGroupChoice lgc)
    {
        if (Make<UIItemChoiceView>(ItemChoiceView) is not { } view)
            return false;
        view.Init(lgc);
        view.Open();
        return true;
    }

    private static T? Make<T>(string template) where T : Component => UIManager.LoadThemed<T>(template, UIInteractable);

    private void DestroyThings()
    {
        if (uiItemDisplay.Alive())
            uiItemDisplay.Object.Destroy();
        if (uiItemDisplayEx.Alive())
            uiItemDisplayEx.Object.Destroy();
    }
}
