/// <summary>Something happened that a daily or weekly task may count.</summary>
public abstract class TaskEvent;

public enum ChooseType { Free, Consume }

public sealed class ChoiceOptionTaskEvent(ChooseType chooseType) : TaskEvent
{
    public readonly ChooseType ChooseType = chooseType;
}

public enum StoryPublisher { Default, Community }

public sealed class FinishChapterTaskEvent(StoryPublisher publisher) : TaskEvent
{
    public readonly StoryPublisher Publisher = publisher;
}

public sealed class FinishStoryTaskEvent(StoryPublisher publisher) : TaskEvent
{
    public readonly StoryPublisher Publisher = publisher;
}

/// <summary>A chapter of a story that hadn't been read this week.</summary>
public sealed class CompleteChaptersInDifferentBooksTaskEvent : TaskEvent;

/// <summary>The tasks of the day and the week. There are none yet.</summary>
public static class TaskManager
{
    public static void TriggerTask(TaskEvent taskEvent) { }
}
