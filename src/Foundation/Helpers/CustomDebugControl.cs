namespace Quorvel;

/// <summary>Debug output of the story code.</summary>
public static class CustomDebugControl
{
    public static bool IsDisplayModeOn = true;

    /// <summary>The script that is read.</summary>
    public static string? LogPre { get; private set; }

    public static void SetLogPre(string? pre) => LogPre = pre;

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void Log(string message) { }

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void LogDevice(string message) { }

    /// <summary>Logs what should never be. Stops nothing.</summary>
    public static void Assert(bool condition, string message)
    {
        if (condition)
            return;
        LogUtil.Warning(message);
        DisplayError(message);
    }

    public static void LogError(string message)
    {
        LogUtil.Error(message);
        DisplayError(message);
    }

    /// <summary>Readers see no faults: they are in the log.</summary>
    public static void DisplayError(string message) { }
}
