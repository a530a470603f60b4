namespace Quorvel.Tutorial;

public enum TutorialID { Inventory1, Inventory2, IdeaBoard1, IdeaBoard2, IdeaBoard3, IdeaBoard4, Test = 20 }

/// <summary>A line of the story waits for this tutorial. Who hears it ends the line, also when no tutorial starts.</summary>
public sealed class StartGameTutorialEvent(TutorialID tutorial) : TamberGameEvent
{
    public readonly TutorialID _startTutorial = tutorial;
}

/// <summary>Runs the tutorials that stories ask for. None is built yet.</summary>
public sealed class TutorialManager : SimpleSingleton<TutorialManager>
{
    /// <summary>A tutorial that isn't there counts as finished.</summary>
    public static bool IsTutorialFinished(TutorialID id) => true;

    public static void RaiseTutorialEvent(TutorialEvent tutorialEvent) => TamberEventManager.Raise(new GameTutorialEvent(tutorialEvent));

    /// <summary>Forgets the running tutorial without finishing it.</summary>
    public void ClearCurTutorial() { }
}

/// <summary>What the next tutorial steps show.</summary>
public static class TutorialParam
{
    public static string _Param1 = "", _Param2 = "", _Param3 = "";

    public static void Set(string param1, string param2, string param3) => (_Param1, _Param2, _Param3) = (param1, param2, param3);
}
