namespace Server.Models.Data;

/// <summary>How the tasks stood when a day gave way to another one. Day and week are the player's again if the clock was only wrong for a while.</summary>
[WireRecord]
public sealed class EarlierTasks
{
    public TaskModule Tasks = new();

    /// <summary>As in <see cref="StoryModule"/>.</summary>
    public List<string> WeeklyReadChapterStoryCodes = [];
}
