namespace Quorvel;

/// <summary>Debug output of the story code. Only errors reach the log.</summary>
public static class CustomDebugControl
{
    public static bool IsDisplayModeOn = true;

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void Log(string message) { }

    [System.Diagnostics.Conditional("LOG_LEVEL_DEBUG")]
    public static void LogDevice(string message) { }

    /// <summary>A condition that does not hold neither logs nor stops.</summary>
    public static void Assert(bool condition, string message) { }

    public static void LogError(string message) => LogUtil.Error(message);
}
