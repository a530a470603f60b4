namespace Quorvel.Analytics;

/// <summary>Stands where the client of the app-analytics and crash-report service would.</summary>
internal static class DeviceAppAnalytics
{
    public const string Available = "Available";

    private const string Service = "app", Crashes = "crashes";
    private const int LinesBeforeAReport = 64;

    private static readonly Dictionary<string, string> Keys = [];
    private static readonly Queue<string> Lines = new();

    /// <summary>Where faults came from that nobody handled.</summary>
    private static readonly HashSet<string> FaultyPlaces = [];

    static DeviceAppAnalytics() => SimpleSingletons.Add(static () =>
    {
        Fablet.Engine.Log.Written -= HearFault;
        Keys.Clear();
        Lines.Clear();
        FaultyPlaces.Clear();
        (Status, Delay) = (Available, TimeSpan.Zero);
    });

    /// <summary>For developers: how the check ends that comes before everything, and after how long.</summary>
    public static string Status { get; set; } = Available;

    public static TimeSpan Delay { get; set; }

    public static async Task<string> CheckAndFixDependenciesAsync()
    {
        await Task.Delay(Delay);
        return Status;
    }

    /// <summary>From now on it hears by itself of each fault that nobody handles.</summary>
    public static void Start()
    {
        Fablet.Engine.Log.Written -= HearFault;
        Fablet.Engine.Log.Written += HearFault;
    }

    /// <summary>The id by which the service knows this installation.</summary>
    public static Task<string> GetAnalyticsInstanceIdAsync() => Task.FromResult(AnalyticsData.DeviceIdHash.ToString("x8"));

    public static void LogEvent(string name, params KeyValuePair<string, object?>[] values) => ServiceJournal.Write(Service, "event", name, values);

    /// <summary>Goes along with the next report, like the keys.</summary>
    public static void Log(string message)
    {
        lock (Lines)
        {
            Lines.Enqueue(message);
            if (Lines.Count > LinesBeforeAReport)
                Lines.Dequeue();
        }
    }

    public static void SetUserId(string id) => SetCustomKey("user", id);

    public static void SetCustomKey(string key, string value)
    {
        lock (Lines)
            Keys[key] = value;
    }

    public static void Report(string message)
    {
        lock (Lines)
        {
            ServiceJournal.Write(Crashes, "report", values:
            [
                new("message", message), new("log", string.Join('\n', Lines)),
                .. Keys.Select(static key => new KeyValuePair<string, object?>(key.Key, key.Value)),
            ]);
            Lines.Clear();
        }
    }

    /// <summary>Once for each place: it may fail in every frame, and each time with other words.</summary>
    private static void HearFault(LogLine line)
    {
        if (line.Level != LogLevel.Exception)
            return;
        var place = line.Stack[Math.Max(0, line.Stack.IndexOf("\n   at ", StringComparison.Ordinal))..];
        lock (Lines)
            if (FaultyPlaces.Add(place))
                Report(line.Stack);
    }
}
