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

    /// <summary>To where the reader last had to tap before, on the way that was read.</summary>
    public void OnGoPreLineBtn()
    {
        var reading = StoryDirector.Instance.ScriptInterpreter;
        if (reading.CurLineComp is not { } current)
            return;
        // At the end of the chapter all of it lies behind.
        var line = reading.Passed.SkipLast(reading.Passed[^1] == current ? 1 : 0).LastOrDefault(WaitsForTap)?.TextLineCount ?? 1;
        StoryDirector.Instance.FastCompleteByMD5(StoryCheatPopLine.AnalyticsRoute(line, ANTLRManager.GetRootLineGroupStory()));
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

    /// <summary>A letter as a whole is passed by. The empty line is a panel without a choice.</summary>
    private static bool WaitsForTap(LineComponent node) => node is LineDialogue or LineLetterDialogue or LineEmpty
        or LineGroupChoiceOptions or LineGroupAppearanceOptions or LineGroupQuestion or LineNameInput or LineNameInputSetting or LineGroupPlayMiniGame;

    private static void GoToChoice(int direction)
    {
        if (StoryCheatPopLine.FindMainChoice(StoryDirector.Instance.ScriptInterpreter.CurLineComp, direction) is { } route)
            StoryDirector.Instance.FastCompleteByMD5(route);
    }
}
