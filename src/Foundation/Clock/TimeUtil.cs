namespace Quorvel.CoreUtil;

/// <summary>
/// The game's clock: anchored once at the server's time and moved on by the device's monotonic counter, so that a player who turns the
/// device's clock changes nothing. Reading it before it is set up throws. Epoch values are Unix seconds or milliseconds.
/// </summary>
public static class TimeUtil
{
    public const long MillisPerSecond = 1000;
    public const long MillisPerMinute = 60000;
    public const long MillisPerHour = 3600000;
    public const long MillisPerDay = 86400000;
    public const long SecondsPerMinute = 60;
    public const long SecondsPerHour = 3600;
    public const long SecondsPerDay = 86400;
    public const long MinutesPerHour = 60;
    public const long MinutesPerDay = 1440;
    public const long HoursPerDay = 24;

    /// <summary>A server time whose request took longer (milliseconds) is not trusted: the start-up asks again.</summary>
    public const long MaxAllowedDeviation = 120000;

    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    private static long startPoint;
    private static DateTime startTime;
    private static TimeSpan? fixedUtcOffset;

    static TimeUtil() => SimpleSingletons.Add(Reset);

    public static DateTime UtcNow => startTime.AddMilliseconds(MillisFromStart);

    public static DateTime Now => UtcNow.ToLocalTime();

    public static long MillisFromStart =>
        startPoint > 0 ? ElapsedRealtime - startPoint : throw new InvalidOperationException("TimeUtil is not setup correctly!");

    /// <summary>Unix seconds.</summary>
    public static long Timestamp => GetSecondsFromEpoch(UtcNow);

    /// <summary>Unix milliseconds.</summary>
    public static long MilliTimestamp => GetMillisecondsFromEpoch(UtcNow);

    public static TimeSpan FixedUtcOffset
    {
        get => fixedUtcOffset ?? throw new InvalidOperationException("TimeUtil FixedUtcOffset is not set correctly!");
        set => fixedUtcOffset = value;
    }

    public static DateTime FixedNow => DateTime.SpecifyKind(UtcNow, DateTimeKind.Unspecified) + FixedUtcOffset;

    /// <summary>The device's zone without daylight saving.</summary>
    public static TimeSpan UtcOffset => TimeZoneInfo.Local.BaseUtcOffset;

    /// <summary>A developer's offset as the settings keep it. No reading of this clock adds it.</summary>
    public static TimeSpan DebugOffsetSpan => DebugOffset();

    /// <summary>The settings say here how they answer.</summary>
    public static Func<TimeSpan> DebugOffset { private get; set; } = static () => TimeSpan.Zero;

    public static long ElapsedRealtime => Platform.Current.ElapsedMilliseconds;

    public static void SetupStartPoint(long reliableTimestamp) => SetupStartPoint(DateTimeFromEpoch(reliableTimestamp));

    /// <summary>Only the first call of a run counts, so that the clock never jumps.</summary>
    public static void SetupStartPoint(DateTime reliableTime)
    {
        if (startPoint > 0)
            return;
        startPoint = Math.Max(1, ElapsedRealtime);
        startTime = Utc(reliableTime);
    }

    /// <summary>The epoch itself for values below 1.</summary>
    public static DateTime DateTimeFromEpoch(long millisecondsSinceUnixEpoch) =>
        millisecondsSinceUnixEpoch < 1 ? UnixEpoch : UnixEpoch.AddMilliseconds(millisecondsSinceUnixEpoch);

    public static DateTime DateTimeFromEpochWithSeconds(long secondsSinceUnixEpoch) => DateTimeFromEpoch(secondsSinceUnixEpoch * MillisPerSecond);

    /// <summary>Zero for dates before the epoch.</summary>
    public static TimeSpan GetTimeSpanFromEpoch(DateTime datetime)
    {
        var span = Utc(datetime) - UnixEpoch;
        return span > TimeSpan.Zero ? span : TimeSpan.Zero;
    }

    public static long GetSecondsFromEpoch(DateTime datetime) => ToSeconds(GetTimeSpanFromEpoch(datetime));

    public static long GetMillisecondsFromEpoch(DateTime datetime) => ToMilliseconds(GetTimeSpanFromEpoch(datetime));

    public static bool IsBefore(DateTime date, DateTime value) => Utc(date) < Utc(value);

    public static bool IsAfter(DateTime date, DateTime value) => Utc(date) > Utc(value);

    public static bool IsNotBefore(DateTime date, DateTime value) => !IsBefore(date, value);

    public static bool IsNotAfter(DateTime date, DateTime value) => !IsAfter(date, value);

    public static bool IsSameDayUtc(DateTime source, DateTime date) => IsSameDay(source, date, TimeSpan.Zero);

    public static bool IsSameDay(DateTime source, DateTime date, TimeSpan offset) => (Utc(source) + offset).Date == (Utc(date) + offset).Date;

    public static bool IsSameDayUtc(long millisecondsLeft, long millisecondsRight) => IsSameDay(millisecondsLeft, millisecondsRight, 0);

    public static bool IsSameDay(long millisecondsLeft, long millisecondsRight, long offset) =>
        millisecondsLeft == millisecondsRight
        || (Math.Abs(millisecondsLeft - millisecondsRight) < MillisPerDay
            && DateTimeFromEpoch(millisecondsLeft + offset).Date == DateTimeFromEpoch(millisecondsRight + offset).Date);

    public static long ToMilliseconds(TimeSpan ts) => ts.Ticks / TimeSpan.TicksPerMillisecond;

    public static long ToSeconds(TimeSpan ts) => ts.Ticks / TimeSpan.TicksPerSecond;

    public static long ToMinutes(TimeSpan ts) => ts.Ticks / TimeSpan.TicksPerMinute;

    public static long ToHours(TimeSpan ts) => ts.Ticks / TimeSpan.TicksPerHour;

    public static long ToDays(TimeSpan ts) => ts.Ticks / TimeSpan.TicksPerDay;

    public static Stopwatch StartStopwatch() => new();

    internal static void Reset()
    {
        startPoint = 0;
        startTime = default;
        fixedUtcOffset = null;
    }

    private static DateTime Utc(DateTime date) => date.ToUniversalTime();

    /// <summary>Runs on the device's monotonic counter, also before the clock is set up.</summary>
    public sealed class Stopwatch
    {
        private long start = ElapsedRealtime;

        public TimeSpan Span => TimeSpan.FromMilliseconds(Milliseconds);

        public long Seconds => Milliseconds / MillisPerSecond;

        public long Milliseconds => ElapsedRealtime - start;

        public void Reset() => start = ElapsedRealtime;
    }
}
