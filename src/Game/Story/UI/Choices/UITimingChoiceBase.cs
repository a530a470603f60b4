/// <summary>Counts down the time for a choice, then takes its default option.</summary>
public abstract class UITimingChoiceBase : StoryAnimBase
{
    /// <param name="defaultCall">What a tap on the default option does.</param>
    public abstract void Init(UIMainChoiceBase uiMainChoice, Action defaultCall);

    public abstract void StartTimer();

    /// <summary>The reader may be paying: time stands still.</summary>
    public abstract void StopTimer();
}
