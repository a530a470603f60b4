namespace Quorvel.Tutorial;

public enum TutorialEvent
{
    None,
    ClickAction,
    DialogOver,
    ActionFinished,
}

/// <summary>A line of the story waits for this tutorial. Who hears it ends the line, also when no tutorial starts.</summary>
public sealed class StartGameTutorialEvent(TutorialID tutorial) : TamberGameEvent
{
    public readonly TutorialID _startTutorial = tutorial;
}

/// <summary>Something happened that a tutorial step may wait for. The step that waited for it takes it, by setting it to none.</summary>
public class GameTutorialEvent(TutorialEvent tutorialEvent) : TamberGameEvent
{
    public TutorialEvent _tutorialEvent = tutorialEvent;
}

public sealed class ActionFinishGameTutorialEvent(int actionID) : GameTutorialEvent(TutorialEvent.ActionFinished)
{
    public readonly int _actionID = actionID;
}

public sealed class EndGameTutorialEvent() : GameTutorialEvent(TutorialEvent.None);
