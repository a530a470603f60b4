namespace Server.Models.Data;

/// <summary>How the tasks stood when a day gave way to another one. Day and week are the player's again if the clock was only wrong for a while.</summary>
[WireRecord]
public sealed class EarlierTasks
{
    /// <summary>The day, as <see cref="TaskModule.LastTaskRefreshTime"/> has it.</summary>
    public long RefreshTime;

    public Dictionary<int, TaskData> DailyTasks = [];
    public Dictionary<int, TaskData> WeeklyTasks = [];
    public Dictionary<int, TaskData> VipTasks = [];

    /// <summary>As <see cref="StoryModule.WeeklyReadChapterStoryCodes"/>.</summary>
    public List<string> WeeklyReadChapterStoryCodes = [];
}
