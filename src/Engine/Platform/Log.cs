/*
 * Info, Warning, Error, Assert and Exception all funnel into Write, which drops unwanted lines and
 * hands the rest to the subscribers of Written, one after another, before the caller goes on.
 * Nothing is kept, so a line written while nobody subscribes is lost.
 */
using System.Diagnostics;

namespace Fablet.Engine;

/// <summary>
/// The order counts: Write compares levels by number, so a Filter of Error lets Error, Assert and
/// Exception through.
/// </summary>
public enum LogLevel
{
    Log,
    Warning,
    Error,
    Assert,
    Exception,
}

/// <param name="Stack">Only for errors, assertions and exceptions.</param>
public readonly record struct LogLine(LogLevel Level, string Text, string Stack, EngineObject? Source);

/// <summary>The engine's log. Any thread may write; subscribers are called on that thread.</summary>
public static class Log
{
    /// <summary>
    /// A reset restores Filter only; IsOn and the subscribers stay as they are.
    /// </summary>
    static Log() => GameLoop.OnReset(static () => Filter = LogLevel.Log);

    /// <summary>Lines below this level go nowhere.</summary>
    public static LogLevel Filter { get; set; } = LogLevel.Log;

    /// <summary>False: nothing is written and nobody is told.</summary>
    public static bool IsOn { get; set; } = true;

    public static event Action<LogLine>? Written;

    public static void Info(string text, EngineObject? source = null) => Write(LogLevel.Log, text, "", source);

    public static void Warning(string text, EngineObject? source = null) => Write(LogLevel.Warning, text, "", source);

    public static void Error(string text, EngineObject? source = null) => Write(LogLevel.Error, text, null, source);

    public static void Assert(string text, EngineObject? source = null) => Write(LogLevel.Assert, text, null, source);

    public static void Exception(Exception exception, EngineObject? source = null) =>
        Write(LogLevel.Exception, $"{exception.GetType().Name}: {exception.Message}", exception.ToString(), source);

    /// <summary>
    /// A null stack asks for a trace to be taken here; an empty one means the line carries none.
    /// </summary>
    private static void Write(LogLevel level, string text, string? stack, EngineObject? source)
    {
        if (!IsOn || level < Filter)
            return;
        // The two skipped frames stand for Write and the method that called it.
        var line = new LogLine(level, text, stack ?? new StackTrace(2).ToString(), source);
        if (Written is not { } subscribers)
            return;
        // Each subscriber has its own try, so one that throws doesn't keep the line from the next.
        // The fault goes to the console, since logging it would call the same subscriber again.
        foreach (var subscriber in Delegate.EnumerateInvocationList(subscribers))
            try { subscriber(line); }
            catch (Exception fault) { Console.Error.WriteLine($"A log subscriber failed: {fault}"); }
    }
}
