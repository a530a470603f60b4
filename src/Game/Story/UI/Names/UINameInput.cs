/// <summary>Asks for one name.</summary>
public sealed class UINameInput : UINameField
{
    [Field] private string titleTextLocalizationId = "";

    private Action<string> ExitAction = null!;
    private string IDName = "";

    /// <param name="onExit">Gets the name when the page has left.</param>
    public void InitView(LineNameInput line, Action<string> onExit)
    {
        (ExitAction, IDName) = (onExit, line.IDName);
        ShowPage(titleTextLocalizationId, IDName, line.DefaultName);
    }

    protected override void OnNameEntered(string name)
    {
        // Gone before the story goes on: the next line may ask for a name, too.
        PostClose();
        ExitAction(name);
        var director = StoryDirector.Instance;
        AnalyticsUtility.InputNameConfirm(name, "", director.StoryCode, director.ChapterIndex);
    }

    public override void PostClose()
    {
        base.PostClose();
        Object.Destroy();
    }
}
