using Quorvel;

/// <summary>What goes along with every crash report, under its name.</summary>
public enum ECrCustomKey
{
    DeviceId,
    UDID,
    GameMode,
    CurrentLevel,

    /// <summary>"Loading", "Lobby" or a story's code.</summary>
    Location,

    Chapter,
    Line,

    /// <summary>The line of the script.</summary>
    TextLineCount,

    InstallerPackageName,
}

/// <summary>Calls the crash reporter with what it can take.</summary>
public static class CrashlyticsHelper
{
    private const string LogTag = $"[{nameof(CrashlyticsHelper)}]";
    private const int MaxValueSize = 1000, MaxLogSize = 16000;

    /// <summary>Goes along with the next report.</summary>
    public static void Log(string? message)
    {
        if (!string.IsNullOrEmpty(message))
            DeviceAppAnalytics.Log(Cut(message, MaxLogSize));
    }

    public static void SetUserId(string? userId)
    {
        if (string.IsNullOrEmpty(userId))
            LogUtil.Error(LogTag + " UserId Should NOT be null or empty!");
        else
            DeviceAppAnalytics.SetUserId(userId);
    }

    public static void SetCustomKey(ECrCustomKey key, string? value)
    {
        if (string.IsNullOrEmpty(value))
            LogUtil.Error($"{LogTag} Value for `{key}` should NOT be null or empty!");
        else
            DeviceAppAnalytics.SetCustomKey(key.ToString(), Cut(value, MaxValueSize));
    }

    public static void LogException(Exception? exception)
    {
        if (exception is not null)
            DeviceAppAnalytics.Report(exception.ToString());
    }

    /// <summary>Reports the exception unless the condition holds.</summary>
    public static void LogException(bool condition, Exception? exception)
    {
        if (!condition)
            LogException(exception);
    }

    /// <param name="stackTrace">Where the fault happened, or what led to it.</param>
    public static void LogException(string message, string stackTrace)
    {
        if (string.IsNullOrEmpty(message))
            LogUtil.Error(LogTag + " Message should NOT be null or empty!");
        else if (string.IsNullOrEmpty(stackTrace))
            LogUtil.Error(LogTag + " StackTrace should NOT be null or empty!");
        else
        {
            Log(stackTrace);
            LogException(new Exception(message));
        }
    }

    private static string Cut(string text, int length) => text.Length > length ? text[..length] : text;
}
