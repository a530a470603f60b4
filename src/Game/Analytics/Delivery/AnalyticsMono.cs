namespace Quorvel.Analytics;

/// <summary>
/// Holds what a service was told before it was ready, in order. Any thread may add a call; the waiting ones run on the main thread, in the
/// frame in which their service has started.
/// </summary>
public sealed class AnalyticsMono : Singleton<AnalyticsMono>
{
    private const string LogTag = "[AnalyticsMono]";

    private static readonly Lock lockObj = new();
    private static readonly Dictionary<string, List<AnalyticsCommand>> analytics = new(StringComparer.Ordinal);
    private static readonly List<List<AnalyticsCommand>> groups = [];

    static AnalyticsMono() => SimpleSingletons.Add(static () =>
    {
        lock (lockObj)
        {
            analytics.Clear();
            groups.Clear();
        }
    });

    /// <param name="group">Name of the service.</param>
    /// <param name="flagAction">Whether it has started.</param>
    public static void DoAnalytics(string group, Func<bool> flagAction, Action analyticsAction)
    {
        lock (lockObj)
        {
            if (!analytics.TryGetValue(group, out var commands))
                groups.Add(analytics[group] = commands = []);
            commands.Add(new AnalyticsCommand(flagAction, analyticsAction));
            UpdateGroup(commands);
        }
    }

    public static void UpdateGroup(string group)
    {
        lock (lockObj)
            if (analytics.TryGetValue(group, out var commands))
                UpdateGroup(commands);
    }

    protected override void OnUpdate()
    {
        // A report may be the first of another group.
        lock (lockObj)
            for (var i = 0; i < groups.Count; i++)
                UpdateGroup(groups[i]);
    }

    private static void UpdateGroup(List<AnalyticsCommand> commands)
    {
        for (var i = 0; i < commands.Count;)
        {
            var command = commands[i];
            if (!command.FlagAction())
            {
                i++;
                continue;
            }
            // Taken out first: a call that fails is not made again, and one that reports something itself finds the list in order.
            commands.RemoveAt(i);
            try { command.AnalyticsAction(); }
            catch (Exception fault) { LogUtil.Error($"{LogTag} A report is lost: {fault}"); }
        }
    }

    private readonly record struct AnalyticsCommand(Func<bool> FlagAction, Action AnalyticsAction);
}
