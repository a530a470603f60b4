/*
 * Carries each line that Log.Written raises into a file named after its UTC day.
 * InitializeFileLogging hooks WriteLogToFile to that event; every write first passes
 * TryOpenLogWriter, which keeps the open stream or moves to another file when the day changes or
 * the size limit is reached. A failure closes the stream and drops lines until a pause has passed.
 * The static fields are one state under LogFileLock, and the private helpers that touch them
 * expect the caller to hold it. After ShutdownFileLogging nothing is written until
 * InitializeFileLogging runs again.
 */
using System.Globalization;
using System.Text;

namespace Quorvel;

/// <summary>A log file as the feedback package reads it: up to the length it had when captured, while it may go on growing.</summary>
public readonly record struct LogFileSnapshot(DateTime UtcDate, string FilePath, string FileName, long Length);

/// <summary>Copies what passes the log's filter into daily files that keep a week of diagnostics. Nothing in it throws into the logging caller.</summary>
public static partial class LogUtil
{
    private const string LogDirectoryName = "Logs";
    private const string LogFileNamePrefix = "orvane-";
    /// <summary>
    /// TryParseLogFileName cuts exactly 10 characters for the date, so a format of another length
    /// has to be changed there too.
    /// </summary>
    private const string LogFileNameDateFormat = "yyyy-MM-dd";
    private const string LogTimestampFormat = "yyyy-MM-dd'T'HH:mm:ss.fff'Z'";
    private const int LogRetentionDays = 7;
    /// <summary>
    /// Tested before a line is written, not after, so the last line may carry a file past it; a
    /// line is never split between two files.
    /// </summary>
    private const int MaxLogFileBytes = 1048576;

    private static readonly Lock LogFileLock = new();
    private static readonly Encoding LogFileEncoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false);
    private static readonly TimeSpan FileLoggingRetryDelay = TimeSpan.FromMinutes(1);

    private static string logDirectoryPath = "";
    private static string currentLogFilePath = "";
    private static DateTime currentLogDateUtc;
    private static DateTime retryFileLoggingAfterUtc;
    private static FileStream? logStream;
    private static bool fileLoggingDisabled;

    public static string LogDirectoryPath
    {
        get
        {
            lock (LogFileLock)
                return logDirectoryPath;
        }
    }

    /// <summary>Opened and flushed by the call; empty when no file can be opened.</summary>
    public static string CurrentLogFilePath
    {
        get
        {
            lock (LogFileLock)
            {
                // Reading the property can create the folder, delete expired files and start a new
                // file. When opening or flushing fails, the stream has been closed and the path
                // below is already empty.
                if (TryOpenLogWriter(UtcNow()))
                    TryFlushLogWriter();
                return currentLogFilePath;
            }
        }
    }

    /// <summary>The device's clock: the server's is not known yet when the first lines come.</summary>
    internal static Func<DateTime> UtcNow { get; set; } = () => DateTime.UtcNow;

    /// <summary>At the start of the program, before any scene exists.</summary>
    public static void InitializeFileLogging()
    {
        // Removing a handler that isn't there does nothing, so a second call to this method leaves
        // one subscription and each line is written once.
        Log.Written -= WriteLogToFile;
        GameLoop.Closed -= ShutdownFileLogging;
        lock (LogFileLock)
        {
            // The old stream goes first, since it may belong to another folder than the one
            // computed next.
            CloseLogWriter();
            logDirectoryPath = Storage.PersistentFolder.Length == 0 ? "" : Path.Combine(Storage.PersistentFolder, LogDirectoryName);
            fileLoggingDisabled = logDirectoryPath.Length == 0;
            retryFileLoggingAfterUtc = DateTime.MinValue;
            TryOpenLogWriter(UtcNow());
        }
        Log.Written += WriteLogToFile;
        GameLoop.Closed += ShutdownFileLogging;
        SimpleSingletons.Add(ShutdownFileLogging);
    }

    /// <summary>When the program quits: what is still queued reaches the file before it closes.</summary>
    public static void ShutdownFileLogging()
    {
        // Has to come before the handler is removed: the queued lines reach the file only through
        // Log.Written.
        FlushThreadSafeLogs(int.MaxValue);
        Log.Written -= WriteLogToFile;
        GameLoop.Closed -= ShutdownFileLogging;
        lock (LogFileLock)
        {
            CloseLogWriter();
            // A thread that was already raising the event may still enter WriteLogToFile after
            // this; the flag turns it away, and keeps CurrentLogFilePath from opening a new file.
            fileLoggingDisabled = true;
        }
    }

    /// <summary>The files tell of a player who wants to be forgotten. Nothing is written any more until the program starts anew.</summary>
    /// <exception cref="IOException">Another program holds one of the files.</exception>
    public static void DeleteLogFiles()
    {
        // Closes the stream before the deletion, because Windows refuses to delete a file that is
        // held open without delete sharing.
        ShutdownFileLogging();
        lock (LogFileLock)
            if (Directory.Exists(logDirectoryPath))
                foreach (var file in Directory.GetFiles(logDirectoryPath, LogFileNamePrefix + "*"))
                    File.Delete(file);
    }

    /// <summary>Today's files, newest first, then yesterday's.</summary>
    public static LogFileSnapshot[] CaptureRecentUtcLogFileSnapshots(out DateTime snapshotUtc)
    {
        lock (LogFileLock)
        {
            // One reading of the clock serves the whole capture, so both days still fit together
            // when midnight passes meanwhile.
            snapshotUtc = UtcNow();
            if (TryOpenLogWriter(snapshotUtc))
                TryFlushLogWriter();
            var snapshots = new List<LogFileSnapshot>();
            foreach (var day in new[] { snapshotUtc.Date, snapshotUtc.Date.AddDays(-1) })
                foreach (var (_, path) in Enumerable.Reverse(FindDatedLogFiles(day)))
                    try
                    {
                        // Write sharing is needed here: the logger itself still holds today's
                        // newest file open for writing.
                        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
                        snapshots.Add(new LogFileSnapshot(day, path, Path.GetFileName(path), file.Length));
                    }
                    catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
                    {
                        // A file that can't be read is no use to the feedback either.
                    }
            return [.. snapshots];
        }
    }

    public static char GetLogTypeMarker(LogLevel level) => level switch
    {
        LogLevel.Error => 'E',
        LogLevel.Assert => 'A',
        LogLevel.Warning => 'W',
        LogLevel.Log => 'D',
        LogLevel.Exception => 'X',
        _ => '?',
    };

    /// <summary>Comes on the thread that logged.</summary>
    private static void WriteLogToFile(LogLine line)
    {
        lock (LogFileLock)
        {
            var now = UtcNow();
            if (!TryOpenLogWriter(now))
                return;
            try
            {
                var text = new StringBuilder()
                    .Append('[').Append(now.ToString(LogTimestampFormat, CultureInfo.InvariantCulture)).Append("] [")
                    .Append(GetLogTypeMarker(line.Level)).Append("] ").Append(line.Text).Append(Environment.NewLine);
                // The level pattern ends before the &&, so all three levels need a non-empty
                // stack. Its trailing line breaks are trimmed so that exactly one follows.
                if (line.Level is LogLevel.Error or LogLevel.Assert or LogLevel.Exception && line.Stack.Length > 0)
                    text.Append(line.Stack.TrimEnd('\r', '\n')).Append(Environment.NewLine);
                logStream!.Write(LogFileEncoding.GetBytes(text.ToString()));
                // Hands each line to the system at once, so it outlives a crash of the program.
                logStream.Flush();
            }
            catch (Exception)
            {
                ScheduleFileLoggingRetry();
            }
        }
    }

    /// <summary>
    /// True means that logStream is open for this day and was below the limit when checked. False
    /// means switched off, still pausing, or failed just now; the caller then drops its line.
    /// </summary>
    private static bool TryOpenLogWriter(DateTime utcNow)
    {
        if (fileLoggingDisabled || utcNow < retryFileLoggingAfterUtc)
            return false;
        var day = utcNow.Date;
        if (logStream is not null && currentLogDateUtc == day && logStream.Length < MaxLogFileBytes)
            return true;

        CloseLogWriter();
        try
        {
            Directory.CreateDirectory(logDirectoryPath);
            CleanupExpiredLogFiles(day);
            // The list is sorted, so its last entry is the newest. If that is .002 and full, .003
            // is begun; if it has room, it is continued, even from an earlier run.
            var rotation = FindDatedLogFiles(day) is [.., var newest] ? newest.RotationIndex : 0;
            var path = BuildLogFilePath(day, rotation);
            if (File.Exists(path) && new FileInfo(path).Length >= MaxLogFileBytes)
                path = BuildLogFilePath(day, rotation + 1);
            logStream = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite, 65536, FileOptions.SequentialScan);
            currentLogFilePath = path;
            currentLogDateUtc = day;
            retryFileLoggingAfterUtc = DateTime.MinValue;
            return true;
        }
        catch (Exception)
        {
            ScheduleFileLoggingRetry();
            return false;
        }
    }

    private static void TryFlushLogWriter()
    {
        try { logStream?.Flush(); }
        catch (Exception) { ScheduleFileLoggingRetry(); }
    }

    private static void CloseLogWriter()
    {
        try { logStream?.Dispose(); }
        catch (Exception) { /* The disk may be full or gone; the lines are lost either way. */ }
        logStream = null;
        currentLogFilePath = "";
        currentLogDateUtc = DateTime.MinValue;
    }

    /// <summary>
    /// After a failure at 12:00:30 each attempt before 12:01:30 is refused without touching the
    /// disk.
    /// </summary>
    private static void ScheduleFileLoggingRetry()
    {
        CloseLogWriter();
        retryFileLoggingAfterUtc = UtcNow() + FileLoggingRetryDelay;
    }

    /// <summary>
    /// Today counts as one of the seven days: on the 10th the limit is the 4th, which stays, while
    /// the 3rd is deleted.
    /// </summary>
    private static void CleanupExpiredLogFiles(DateTime currentUtcDate)
    {
        foreach (var path in Directory.GetFiles(logDirectoryPath, $"{LogFileNamePrefix}*.log"))
            if (TryParseLogFileName(Path.GetFileName(path), out var date, out _) && date < currentUtcDate.AddDays(1 - LogRetentionDays))
                try { File.Delete(path); }
                catch (Exception fault) when (fault is IOException or UnauthorizedAccessException) { /* The next opening tries again. */ }
    }

    private static List<(int RotationIndex, string Path)> FindDatedLogFiles(DateTime utcDate)
    {
        var found = new List<(int RotationIndex, string Path)>();
        if (!Directory.Exists(logDirectoryPath))
            return found;
        foreach (var path in Directory.GetFiles(logDirectoryPath, $"{LogFileNamePrefix}{Day(utcDate)}*.log"))
            if (TryParseLogFileName(Path.GetFileName(path), out var date, out var rotation) && date == utcDate.Date)
                found.Add((rotation, path));
        // Tuples sort by rotation number first, so .1000 follows .999, which sorting by name would
        // reverse.
        found.Sort();
        return found;
    }

    private static string BuildLogFilePath(DateTime utcDate, int rotationIndex) =>
        Path.Combine(logDirectoryPath, $"{LogFileNamePrefix}{Day(utcDate)}{RotationPart(rotationIndex)}.log");

    /// <summary>Only names that this class would write itself are recognised; others are never counted or deleted.</summary>
    private static bool TryParseLogFileName(string fileName, out DateTime utcDate, out int rotationIndex)
    {
        utcDate = default;
        rotationIndex = 0;
        if (!fileName.EndsWith(".log", StringComparison.OrdinalIgnoreCase) || !fileName.StartsWith(LogFileNamePrefix, StringComparison.Ordinal))
            return false;
        var middle = fileName.AsSpan(LogFileNamePrefix.Length, fileName.Length - LogFileNamePrefix.Length - 4);
        // Both styles together keep the date at midnight UTC; a shift to local time would break
        // the comparisons with UTC days.
        if (middle.Length < 10 || !DateTime.TryParseExact(middle[..10], LogFileNameDateFormat, CultureInfo.InvariantCulture,
                DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out utcDate))
            return false;
        var rotation = middle[10..];
        if (rotation.IsEmpty)
            return true;
        // Building the suffix again and comparing rejects other spellings: .001 and .1000 pass,
        // .1, .000 and -001 don't.
        return int.TryParse(rotation[1..], NumberStyles.None, CultureInfo.InvariantCulture, out rotationIndex)
            && rotationIndex > 0 && rotation.SequenceEqual(RotationPart(rotationIndex));
    }

    private static string Day(DateTime utcDate) => utcDate.ToString(LogFileNameDateFormat, CultureInfo.InvariantCulture);

    /// <summary>
    /// The day's first file has no number; the next ones are .001, .002 and so on, and D3 simply
    /// grows wider after .999.
    /// </summary>
    private static string RotationPart(int index) => index == 0 ? "" : "." + index.ToString("D3", CultureInfo.InvariantCulture);
}
