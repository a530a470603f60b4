/// <summary>Jumps to any node of the chapter, or to a line of its script.</summary>
public sealed class StoryCheatPopLine : JumpLineMenuBase
{
    [Field] private UIRect pageRoot = null!;

    /// <summary>A line's number in the script.</summary>
    [Field] private TextInput jumpLineText = null!;

    public static List<LineGroupChoice> MainChoiceList { get; private set; } = [];

    protected override SceneObject PageRoot => pageRoot.Object;

    public static List<LineComponent> AnalyticsRoute(int lineIndex, LineGroup? lineGroup) =>
        ChapterRoutes.ThroughOpening(ChapterRoutes.To(lineIndex, lineGroup));

    public static void RefreshMainChoice() => MainChoiceList = ChapterRoutes.MainChoices();

    /// <param name="direction">Below 0 for the choice before the node, else the one behind it.</param>
    /// <returns>Null when the chapter has no main choice.</returns>
    public static List<LineComponent>? FindMainChoice(LineComponent? curLine, int direction)
    {
        if (curLine is not null)
            RefreshMainChoice();
        return ChapterRoutes.ToMainChoice(curLine, direction, MainChoiceList);
    }

    public override void Refresh()
    {
        Route.Clear();
        CurLine = null;
        base.Refresh();
    }

    public void OnJumpLineBtn()
    {
        if (TryReadNumber(jumpLineText.Text, out var line))
            StoryDirector.Instance.FastCompleteByMD5(AnalyticsRoute(line, ANTLRManager.GetRootLineGroupStory()));
    }
}
