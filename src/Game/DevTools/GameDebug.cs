using System.Diagnostics;

/// <summary>Quick lines for the engine's log while something is being looked for. What stays in the game logs through <see cref="Quorvel.LogUtil"/>.</summary>
public static class GameDebug
{
    public static void Log(object? log) => Fablet.Engine.Log.Info($"{log}");

    public static void LogWarning(object? log) => Fablet.Engine.Log.Warning($"{log}");

    public static void LogError(object? log) => Fablet.Engine.Log.Error($"{log}");

    public static void LogInEditor(object? log) => Log(log);

    public static void LogErrorInEditor(object? log) => LogError(log);

    public static void LogErrorWithContext(object? log, EngineObject? context) => Fablet.Engine.Log.Error($"{log}", context);

    /// <summary>With the way to the caller when the condition doesn't hold.</summary>
    public static void Assert(bool cond, string log = "")
    {
        if (cond)
            return;
        if (log.Length > 0)
            LogError(log);
        LogError(new StackTrace(1));
    }

    public static void Assert(bool cond, string format, params object?[] args)
    {
        if (!cond)
            Assert(cond, string.Format(format, args));
    }

    public static void Warning(bool cond, string log)
    {
        if (!cond)
            LogWarning(log);
    }

    public static string WrapBuildLog(object? msg, string color) => $"<color={color}>FYI!!! {msg}</color>";

    public static void LogWarningWrap(object? msg) => LogWarning(WrapBuildLog(msg, "#EEEE00FF"));

    public static void LogErrorWrap(object? msg) => LogError(WrapBuildLog(msg, "#03E00FFF"));

    // Switched off: calls may stay where they are.

    public static void Log(string author, string module, string func, object? value) { }

    public static void LogWithTrace(object? log) { }

    public static void LogWrap(object? log) { }

    public static void LogErrorWithDialog(object? log) { }

    public static void AssertWithDialog(bool cond, string log, bool needTrace) { }
}
