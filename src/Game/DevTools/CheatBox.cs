using Quorvel;
using Quorvel.Scene;

/// <summary>The story tools are switched on or off.</summary>
public sealed class ChangeStoryCheatStateEvent : TamberGameEvent;

/// <summary>The testers' buttons at the screen's edge: jumps through the chapter, and the way to all other tools.</summary>
public sealed class CheatBox : Component
{
    public static bool IsStoryCheatOpen = true;

    [Field] private SceneObject StoryCheatRoot = null!;

    /// <summary>Elsewhere there is no chapter to change or to jump through.</summary>
    internal static bool IsInStory => UIStoryScene.UIInteractable.Alive();

    static CheatBox() => SimpleSingletons.Add(static () => IsStoryCheatOpen = true);

    public void OnGoPreChoiceBtn() => GoToChoice(-1);

    public void OnGoNextChoiceBtn() => GoToChoice(1);

    public void OnGoPreLineBtn()
    {
        if (StoryDirector.Instance.ScriptInterpreter.CurLineComp is not { TextLineCount: var line })
            return;
        List<LineComponent> route;
        do
            route = StoryCheatPopLine.AnalyticsRoute(line = Math.Max(1, line - 1), ANTLRManager.GetRootLineGroupStory());
        // What waits for no tap would lead back here at once.
        while (line > 1 && route is [.., var last] && !WaitsForTap(last));
        StoryDirector.Instance.FastCompleteByMD5(route);
    }

    /// <summary>All tools that don't need a story.</summary>
    public void OpenCheatPop() => WindowManager.Instance?.LoadPanel<CheatPop>(nameof(CheatPop))?.Open();

    public void OpenStoryCheatPop() => WindowManager.Instance?.LoadPanel<StoryCheatPop>(nameof(StoryCheatPop))?.Open();

    public void ToggleStoryTools() => StoryCheatRoot.SetActive(!StoryCheatRoot.ActiveSelf && IsStoryCheatOpen && IsInStory);

    // The box stays where it is, whatever is switched: these are for templates that bind them.

    public void OnTriggerBtn() { }

    public void OnStoryCheatTriggerBtn() { }

    public void CheckStoryCheatState() { }

    public void OnChangeStoryCheatStateEvent(ChangeStoryCheatStateEvent change) { }

    protected override void OnCreate() => StoryCheatRoot.SetActive(false);

    protected override void OnEnable() => this.Listen<OnSwitchSceneEvent>(OnSwitchScene);

    private void OnSwitchScene(OnSwitchSceneEvent _) => StoryCheatRoot.SetActive(false);

    /// <summary>But for questions, blocks only show their lines. A letter as a whole is passed by.</summary>
    private static bool WaitsForTap(LineComponent node) => node is LineDialogue or LineLetterDialogue or LineGroupChoice
        or (LineGroup and not (TracelessGroup or LineGroupPresentation or LineGroupShowAppearance));

    private static void GoToChoice(int direction)
    {
        if (StoryCheatPopLine.FindMainChoice(StoryDirector.Instance.ScriptInterpreter.CurLineComp, direction) is { } route)
            StoryDirector.Instance.FastCompleteByMD5(route);
    }
}
