namespace Quorvel;

/// <summary>Debug output of the story code.</summary>
public static class CustomDebugControl
{
    public static bool IsDisplayModeOn = true;

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void Log(string message) { }

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void LogDevice(string message) { }

    /// <summary>Logs what should never be. Stops nothing.</summary>
    public static void Assert(bool condition, string message)
    {
        if (!condition)
            LogUtil.Warning(message);
    }

    public static void LogError(string message) => LogUtil.Error(message);
}
