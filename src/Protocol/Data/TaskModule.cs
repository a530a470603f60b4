namespace Server.Models.Data;

/// <summary>The player's progress in tasks, by task id.</summary>
[WireRecord]
public sealed class TaskModule
{
    /// <summary>Unix milliseconds, moved on by the hours by which the daily change comes early.</summary>
    public long LastTaskRefreshTime;

    public Dictionary<int, TaskData> DailyTasks = [];
    public Dictionary<int, TaskData> OtherTasks = [];
    public Dictionary<int, TaskData> WeeklyTasks = [];
    public Dictionary<int, TaskData> VipTasks = [];
}
