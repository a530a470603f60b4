/// <summary>Counts down the time for a choice.</summary>
public abstract class UITimingChoiceBase : StoryAnimBase;
