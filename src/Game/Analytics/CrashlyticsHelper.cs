using Quorvel;

/// <summary>What goes along with every report.</summary>
public enum ECrCustomKey
{
    Chapter = 5,
    Line,

    /// <summary>The line of the script.</summary>
    TextLineCount,
}

/// <summary>Reports faults that the game survived. No service is connected: the reports stay in the log.</summary>
public static class CrashlyticsHelper
{
    private static readonly string LogTag = $"[{nameof(CrashlyticsHelper)}]";

    private static readonly SortedDictionary<ECrCustomKey, string> CustomKeys = [];

    static CrashlyticsHelper() => SimpleSingletons.Add(CustomKeys.Clear, isOfPlayer: true);

    private static string Where => string.Join(' ', CustomKeys.Select(static key => $"{key.Key}={key.Value}"));

    public static void SetCustomKey(ECrCustomKey key, string value) => CustomKeys[key] = value;

    /// <summary>Goes along with the next report.</summary>
    public static void Log(string message) => LogUtil.Information($"{LogTag} {message}");

    /// <param name="stackTrace">Where it happened, or what led to it.</param>
    public static void LogException(string message, string stackTrace)
    {
        if (string.IsNullOrEmpty(message))
            LogUtil.Error(LogTag + " Message should NOT be null or empty!");
        else if (string.IsNullOrEmpty(stackTrace))
            LogUtil.Error(LogTag + " StackTrace should NOT be null or empty!");
        else
            LogUtil.Information($"{LogTag} {message}: {stackTrace} {Where}");
    }

    public static void LogException(Exception? exception)
    {
        if (exception is not null)
            LogUtil.Information($"{LogTag} {exception} {Where}");
    }
}
