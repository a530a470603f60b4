/*
 * Sends levelled messages to the engine's log by two paths. The plain forms below Critical go
 * straight to Log, with Fill putting in any arguments first. The thread-safe forms queue a
 * finished string under a lock, and a scene component drains the queue in OnUpdate through
 * FlushThreadSafeLogs. ResetThreadSafeLogging must run before InitializeThreadSafeLogDispatcher,
 * because it forgets the dispatcher; until there is one, queued messages wait for a flush by hand.
 */
using System.Diagnostics;
using System.Globalization;

namespace Quorvel;

/// <summary>
/// The log of all game code. Messages begin with the class or feature in brackets. Calls below the build's level don't exist in it,
/// their arguments included. The plain forms may be called from any thread; the thread-safe ones keep a worker's lines in order
/// with the main thread's.
/// </summary>
public static partial class LogUtil
{
    /// <summary>
    /// Several Conditional attributes on a method are joined by "or", and the symbols are looked up
    /// where the caller is compiled. With LOG_LEVEL_WARNING alone, calls to Warning, Error and
    /// Critical stay, while those to Debug and Information vanish.
    /// </summary>
    private const string D = "LOG_LEVEL_DEBUG", I = "LOG_LEVEL_INFORMATION", W = "LOG_LEVEL_WARNING", E = "LOG_LEVEL_ERROR", C = "LOG_LEVEL_CRITICAL";
    private const int MaxThreadSafeLogsPerFrame = 256;

    /// <summary>
    /// Guards the queue in Enqueue, flush and reset. The dispatcher field is not under it, so
    /// set-up and reset belong on one thread.
    /// </summary>
    private static readonly Lock ThreadSafeLogQueueLock = new();
    private static readonly Queue<ThreadSafeLogEntry> ThreadSafeLogQueue = new();
    private static ThreadSafeLogDispatcher? threadSafeLogDispatcher;

    /// <summary>
    /// Debug and information messages share Log, so a queued entry no longer tells them apart.
    /// </summary>
    public enum ThreadSafeLogType
    {
        Log,
        Warning,
        Error,
        Assertion,
    }

    [Conditional(D)]
    public static void Debug(string message, EngineObject? context = null) => Log.Info(message, context);

    /// <summary>
    /// A message without arguments binds to the form above and skips string.Format, so its braces
    /// stay as written. An EngineObject as the only argument after the text also binds there, as
    /// context and not as the value for {0}.
    /// </summary>
    [Conditional(D)]
    public static void Debug(string format, params object?[] arguments) => Log.Info(Fill(format, arguments));

    [Conditional(D)]
    public static void Debug(EngineObject? context, string format, params object?[] arguments) => Log.Info(Fill(format, arguments), context);

    [Conditional(D), Conditional(I)]
    public static void Information(string message, EngineObject? context = null) => Log.Info(message, context);

    [Conditional(D), Conditional(I)]
    public static void Information(string format, params object?[] arguments) => Log.Info(Fill(format, arguments));

    [Conditional(D), Conditional(I)]
    public static void Information(EngineObject? context, string format, params object?[] arguments) => Log.Info(Fill(format, arguments), context);

    [Conditional(D), Conditional(I), Conditional(W)]
    public static void Warning(string message, EngineObject? context = null) => Log.Warning(message, context);

    [Conditional(D), Conditional(I), Conditional(W)]
    public static void Warning(string format, params object?[] arguments) => Log.Warning(Fill(format, arguments));

    [Conditional(D), Conditional(I), Conditional(W)]
    public static void Warning(EngineObject? context, string format, params object?[] arguments) => Log.Warning(Fill(format, arguments), context);

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E)]
    public static void Error(string message, EngineObject? context = null) => Log.Error(message, context);

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E)]
    public static void Error(string format, params object?[] arguments) => Log.Error(Fill(format, arguments));

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E)]
    public static void Error(EngineObject? context, string format, params object?[] arguments) => Log.Error(Fill(format, arguments), context);

    /// <summary>Critical messages and assertions are written nowhere and stop nothing.</summary>
    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(string message, EngineObject? context = null) { }

    /// <summary>
    /// The condition is not looked at. While one of the five symbols is defined, the arguments are
    /// still evaluated; with none, they go with the call, so needed side effects must not sit in
    /// them.
    /// </summary>
    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(bool condition, string message = "", EngineObject? context = null) { }

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(string format, params object?[] arguments) { }

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(EngineObject? context, string format, params object?[] arguments) { }

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(bool condition, string format, params object?[] arguments) { }

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void Critical(bool condition, EngineObject? context, string format = "", params object?[] arguments) { }

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void CriticalAndPause(string message) { }

    [Conditional(D)]
    public static void DebugThreadSafe(string message) => Enqueue(ThreadSafeLogType.Log, message);

    [Conditional(D), Conditional(I)]
    public static void InformationThreadSafe(string message) => Enqueue(ThreadSafeLogType.Log, message);

    [Conditional(D), Conditional(I), Conditional(W)]
    public static void WarningThreadSafe(string message) => Enqueue(ThreadSafeLogType.Warning, message);

    [Conditional(D), Conditional(I), Conditional(W), Conditional(E)]
    public static void ErrorThreadSafe(string message) => Enqueue(ThreadSafeLogType.Error, message);

    /// <summary>
    /// The entry uses up one step of a flush, which then drops it unwritten.
    /// </summary>
    [Conditional(D), Conditional(I), Conditional(W), Conditional(E), Conditional(C)]
    public static void CriticalThreadSafe(string message) => Enqueue(ThreadSafeLogType.Assertion, message);

    /// <summary>Hands the oldest queued messages to the log. Main thread.</summary>
    public static void FlushThreadSafeLogs(int maxCount)
    {
        // Stops at maxCount or at an empty queue; a count of 0 or less does nothing. With 600
        // waiting and 256 per update, three updates write 256, 256 and 88.
        for (var i = 0; i < maxCount; i++)
        {
            ThreadSafeLogEntry entry;
            // Held for a single dequeue only, so workers need not wait while Log writes the
            // message.
            lock (ThreadSafeLogQueueLock)
                if (!ThreadSafeLogQueue.TryDequeue(out entry))
                    return;
            switch (entry.Type)
            {
                case ThreadSafeLogType.Warning: Log.Warning(entry.Message); break;
                case ThreadSafeLogType.Error: Log.Error(entry.Message); break;
                case ThreadSafeLogType.Assertion: break;
                default: Log.Info(entry.Message); break;
            }
        }
    }

    /// <summary>At the start of the program, before any scene exists.</summary>
    public static void ResetThreadSafeLogging()
    {
        // Messages still waiting are dropped, not written.
        lock (ThreadSafeLogQueueLock)
            ThreadSafeLogQueue.Clear();
        threadSafeLogDispatcher = null;
    }

    /// <summary>Just before the first scene loads.</summary>
    public static void InitializeThreadSafeLogDispatcher()
    {
        // Repeated calls add no second dispatcher while the first is alive.
        if (threadSafeLogDispatcher.Alive())
            return;
        var home = new SceneObject("LogUtilThreadSafeLogDispatcher");
        home.KeepAcrossScenes();
        threadSafeLogDispatcher = home.Add<ThreadSafeLogDispatcher>();
    }

    private static void Enqueue(ThreadSafeLogType type, string message)
    {
        lock (ThreadSafeLogQueueLock)
            ThreadSafeLogQueue.Enqueue(new ThreadSafeLogEntry(type, message));
    }

    /// <summary>
    /// The invariant culture writes 1.5 with a point on any machine. A placeholder without an
    /// argument, such as {1} with one value, throws a FormatException into the logging caller; a
    /// literal brace must be doubled.
    /// </summary>
    private static string Fill(string format, object?[] arguments) => string.Format(CultureInfo.InvariantCulture, format, arguments);

    /// <summary>
    /// Carries no context object, which is why the thread-safe forms take only a finished string.
    /// </summary>
    private readonly record struct ThreadSafeLogEntry(ThreadSafeLogType Type, string Message);

    private sealed class ThreadSafeLogDispatcher : Component
    {
        protected override void OnUpdate() => FlushThreadSafeLogs(MaxThreadSafeLogsPerFrame);
    }
}
