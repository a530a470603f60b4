namespace Quorvel.Tutorial;

public enum TutorialEvent
{
    None,
    ClickAction,
    DialogOver,
    ActionFinished,
}

/// <summary>Something happened that a tutorial step may wait for.</summary>
public sealed class GameTutorialEvent(TutorialEvent tutorialEvent) : TamberGameEvent
{
    public readonly TutorialEvent _tutorialEvent = tutorialEvent;
}
