namespace Server.Models.Data;

[WireRecord]
public sealed class TaskData
{
    public TaskStatus CurrentStatus = TaskStatus.Ongoing;

    /// <summary>How often the task has counted since it was last renewed.</summary>
    public int FinishedCount;

    /// <summary>The task is never renewed.</summary>
    public bool IsOnce;

    /// <summary>How often it has to count.</summary>
    public int Times;
}

public enum TaskStatus
{
    Locked,
    Ongoing,
    Completed,

    /// <summary>The reward of a subscriber's task has been claimed.</summary>
    Received,
}
