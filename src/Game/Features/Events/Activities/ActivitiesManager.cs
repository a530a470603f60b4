using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.Activities;

/// <summary>
/// The activities that run for a limited time. The tables say when; asking whether one runs looks at them anew and begins the player's
/// record of a new round, so nobody asks while drawing.
/// </summary>
public sealed partial class ActivitiesManager : SimpleSingleton<ActivitiesManager>
{
    internal const int RewardDayMax = 7;
    private const int SecondsPerDay = 86_400;

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    private static DataEntityManager Tables => DataEntityManager.Instance;

    /// <summary>The season's look; none most of the time.</summary>
    public EntityActivityTheme.Data? ThemeConfig { get; private set; }

    protected override bool IsOfPlayer => true;

    private static long Now => TimeUtil.Timestamp;

    /// <summary>Moves on the tasks of the running activities.</summary>
    /// <param name="targetObject">Where the reward flies from; null for nowhere.</param>
    public void TriggeActivityTask(ActivityTaskTriggerType type, SceneObject? targetObject) => RefreshActivities(FindActivityTask(type), targetObject);

    public static void TriggerChoiceFreeOptionTaskEvent(SceneObject? targetObject) => Instance.TriggeActivityTask(ActivityTaskTriggerType.ChoiceFreeOption, targetObject);

    public static void TriggerChoicePaymentOptionTaskEvent(SceneObject? targetObject) => Instance.TriggeActivityTask(ActivityTaskTriggerType.ChoicePaymentOption, targetObject);

    public static void TriggerFinishChapterTaskEvent(SceneObject? targetObject) => Instance.TriggeActivityTask(ActivityTaskTriggerType.FinishChapter, targetObject);

    public static List<EntityActivityTask.Data> FindActivityTask(ActivityTaskTriggerType type) => Tables.ActivityTasks.FindAll(row => row.TaskTrigger == (int)type);

    public static void RefreshActivities(List<EntityActivityTask.Data> taskList, SceneObject? targetObject) =>
        taskList.ForEach(task => RefreshActivities(task, targetObject));

    /// <summary>One task can count for several activities.</summary>
    public static void RefreshActivities(EntityActivityTask.Data task, SceneObject? targetObject)
    {
        Instance.CheckPiggyBankTask(task, targetObject);
        Instance.CheckReadingRewardTask(task, targetObject);
        Instance.CheckJigsawRewardTask(task, targetObject);
    }

    /// <summary>Dresses the interface for the season.</summary>
    public void CheckTheme()
    {
        ThemeConfig = FindRunning(Tables.ActivityTheme, static row => row.Enabled, static row => row.StartTime, static row => row.EndTime);
        UIStyleManager.Instance.SetUIStyle(ThemeConfig?.ThemeName);
    }

    public static List<ItemGroup> GetItemGroup(List<int> id, List<int> count) => [.. id.Zip(count, static (item, amount) => new ItemGroup(item, amount))];

    // The manager has nothing to prepare and nothing to put away.

    public void OnEnableManager() { }

    public void OnDisableManager() { }

    /// <summary>The first row that is switched on and whose time is now.</summary>
    private static T? FindRunning<T>(List<T> rows, Func<T, bool> isEnabled, Func<T, string> start, Func<T, string> end) where T : class
    {
        var now = Now;
        return rows.Find(row => isEnabled(row) && Tables.TransTime(start(row)) <= now && now < Tables.TransTime(end(row)));
    }

    /// <summary>Seconds; 0 without a round.</summary>
    /// <param name="onEnd">The round has just ended.</param>
    private static int LeftTime(string? endTime, Action onEnd)
    {
        if (endTime is null)
            return 0;
        var left = Tables.TransTime(endTime) - Now;
        if (left > 0)
            return (int)Math.Min(left, int.MaxValue);
        onEnd();
        return 0;
    }

    private static Dictionary<int, List<ItemGroup>> RewardsByDay(params (List<int> Items, List<int> Counts)[] days) =>
        days.Select(static (day, i) => (Day: i + 1, Items: GetItemGroup(day.Items, day.Counts))).ToDictionary(static day => day.Day, static day => day.Items);
}
