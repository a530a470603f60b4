/// <summary>Something happened that a daily or weekly task may count.</summary>
public abstract class TaskEvent;

public enum ChooseType { Free, Consume }

public sealed class ChoiceOptionTaskEvent(ChooseType chooseType) : TaskEvent
{
    public readonly ChooseType ChooseType = chooseType;
}

/// <summary>The tasks of the day and the week. There are none yet.</summary>
public static class TaskManager
{
    public static void TriggerTask(TaskEvent taskEvent) { }
}
