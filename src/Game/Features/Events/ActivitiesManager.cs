using Quorvel;

/// <summary>What a player does for an activity.</summary>
public enum ActivityTaskTriggerType
{
    ChoiceFreeOption = 1,
    ChoicePaymentOption,
    FinishChapter,
}

/// <summary>The activities that run for a limited time. None runs yet.</summary>
public sealed class ActivitiesManager : SimpleSingleton<ActivitiesManager>
{
    /// <summary>Moves on the tasks of the running activities.</summary>
    /// <param name="targetObject">Where the reward flies from.</param>
    public void TriggeActivityTask(ActivityTaskTriggerType type, SceneObject? targetObject) { }

    /// <summary>The story needs no ticket for now.</summary>
    public bool IsInKeyFreeActivity(string storyCode) => false;

    public bool IsPiggyBankActive() => false;

    public bool IsPuzzleActive() => false;
}
