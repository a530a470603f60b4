using System.Globalization;

namespace Tamberly.Beaconry.ServerClient;

public interface IPushRetryClock
{
    DateTimeOffset UtcNow { get; }
}

public interface IPushRetryRandom
{
    /// <summary>From 0 up to 1. Any thread.</summary>
    double NextUnitInterval();
}

public sealed class PushRetryPolicyOptions
{
    public PushRetryPolicyOptions(
        int maximumAttempts = 8, TimeSpan? maximumAge = null, TimeSpan? baseDelay = null, TimeSpan? maximumDelay = null,
        TimeSpan? maximumServerDelay = null, double jitterRatio = 0.2)
    {
        MaximumAttempts = maximumAttempts;
        MaximumAge = maximumAge ?? TimeSpan.FromHours(24);
        BaseDelay = baseDelay ?? TimeSpan.FromSeconds(1);
        MaximumDelay = maximumDelay ?? TimeSpan.FromMinutes(5);
        MaximumServerDelay = maximumServerDelay ?? TimeSpan.FromHours(24);
        JitterRatio = jitterRatio;
        if (maximumAttempts is < 1 or > 100)
            throw new ArgumentOutOfRangeException(nameof(maximumAttempts));
        if (MaximumAge <= TimeSpan.Zero || MaximumAge > TimeSpan.FromDays(30))
            throw new ArgumentOutOfRangeException(nameof(maximumAge));
        if (BaseDelay <= TimeSpan.Zero || BaseDelay > TimeSpan.FromHours(1))
            throw new ArgumentOutOfRangeException(nameof(baseDelay));
        if (MaximumDelay < BaseDelay || MaximumDelay > TimeSpan.FromDays(1))
            throw new ArgumentOutOfRangeException(nameof(maximumDelay));
        if (MaximumServerDelay < BaseDelay || MaximumServerDelay > TimeSpan.FromDays(7))
            throw new ArgumentOutOfRangeException(nameof(maximumServerDelay));
        if (!(jitterRatio is >= 0 and <= 1))
            throw new ArgumentOutOfRangeException(nameof(jitterRatio));
    }

    public int MaximumAttempts { get; }

    /// <summary>Since the operation was created.</summary>
    public TimeSpan MaximumAge { get; }

    public TimeSpan BaseDelay { get; }

    public TimeSpan MaximumDelay { get; }

    /// <summary>The longest delay that a server may ask for.</summary>
    public TimeSpan MaximumServerDelay { get; }

    public double JitterRatio { get; }
}

/// <summary>Either a time, or the code that says why there is none.</summary>
public sealed class PushRetrySchedule
{
    private PushRetrySchedule(DateTimeOffset? retryAt, string? safeCode)
    {
        RetryAt = retryAt;
        SafeCode = safeCode;
    }

    public bool ShouldRetry => RetryAt.HasValue;

    public DateTimeOffset? RetryAt { get; }

    public string? SafeCode { get; }

    public static PushRetrySchedule Retry(DateTimeOffset retryAt) => new(retryAt, null);

    public static PushRetrySchedule Exhausted(string safeCode) => new(null, safeCode);
}

/// <summary>
/// When to try again, if at all: twice as long after each failure, a little different on every device, as the server wishes where it says
/// so, and with an end.
/// </summary>
public sealed class PushRetryPolicy(PushRetryPolicyOptions? options = null, IPushRetryClock? clock = null, IPushRetryRandom? random = null)
{
    public const int MaximumRetryAfterCharacters = 128;

    private const string TooOld = "retry_age_exhausted";

    private readonly PushRetryPolicyOptions options = options ?? new PushRetryPolicyOptions();
    private readonly IPushRetryClock clock = clock ?? new SystemRetryClock();
    private readonly IPushRetryRandom random = random ?? new LockedRetryRandom();

    /// <param name="attemptCount">Attempts made so far.</param>
    /// <param name="retryAfterValue">The header as it came.</param>
    public PushRetrySchedule Schedule(int attemptCount, DateTimeOffset operationCreatedAt, string? retryAfterValue = null)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(attemptCount, 1);
        if (operationCreatedAt == default)
            throw new ArgumentException("An operation creation timestamp is required.", nameof(operationCreatedAt));
        if (attemptCount >= options.MaximumAttempts)
            return PushRetrySchedule.Exhausted("retry_attempts_exhausted");
        var now = clock.UtcNow;
        var deadline = Add(operationCreatedAt, options.MaximumAge);
        if (now >= deadline)
            return PushRetrySchedule.Exhausted(TooOld);
        var delay = ReadRetryAfter(retryAfterValue, now) is { } wished
            ? TimeSpan.FromTicks(Math.Clamp(wished.Ticks, options.BaseDelay.Ticks, options.MaximumServerDelay.Ticks))
            : Jitter(ExponentialDelay(attemptCount));
        var retryAt = Add(now, delay);
        return retryAt >= deadline ? PushRetrySchedule.Exhausted(TooOld) : PushRetrySchedule.Retry(retryAt);
    }

    private static TimeSpan? ReadRetryAfter(string? value, DateTimeOffset now)
    {
        if (string.IsNullOrWhiteSpace(value) || value.Length > MaximumRetryAfterCharacters)
            return null;
        value = value.Trim();
        if (long.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out var seconds))
            return seconds > (long)TimeSpan.MaxValue.TotalSeconds ? TimeSpan.MaxValue : TimeSpan.FromSeconds(seconds);
        // "1.5" would be the fifth of January.
        if (double.TryParse(value, CultureInfo.InvariantCulture, out _)
            || !DateTimeOffset.TryParse(
                value, CultureInfo.InvariantCulture, DateTimeStyles.AllowWhiteSpaces | DateTimeStyles.AssumeUniversal, out var time))
            return null;
        return time <= now ? TimeSpan.Zero : time - now;
    }

    private TimeSpan ExponentialDelay(int attemptCount)
    {
        var delay = options.BaseDelay;
        for (var i = 1; i < attemptCount && delay < options.MaximumDelay; i++)
            delay = delay > options.MaximumDelay / 2 ? options.MaximumDelay : delay * 2;
        return delay;
    }

    private TimeSpan Jitter(TimeSpan delay)
    {
        if (options.JitterRatio == 0)
            return delay;
        var unit = random.NextUnitInterval();
        unit = double.IsFinite(unit) ? Math.Clamp(unit, 0, 1) : 0.5;
        var ticks = Math.Round((1 + (2 * unit - 1) * options.JitterRatio) * delay.Ticks, MidpointRounding.AwayFromZero);
        return TimeSpan.FromTicks(Math.Clamp((long)ticks, 1, options.MaximumDelay.Ticks));
    }

    private static DateTimeOffset Add(DateTimeOffset time, TimeSpan duration)
    {
        try
        {
            return time + duration;
        }
        catch (ArgumentOutOfRangeException)
        {
            return duration < TimeSpan.Zero ? DateTimeOffset.MinValue : DateTimeOffset.MaxValue;
        }
    }

    private sealed class SystemRetryClock : IPushRetryClock
    {
        public DateTimeOffset UtcNow => DateTimeOffset.UtcNow;
    }

    private sealed class LockedRetryRandom : IPushRetryRandom
    {
        private readonly Lock gate = new();
        private readonly Random random = new();

        public double NextUnitInterval()
        {
            lock (gate)
                return random.NextDouble();
        }
    }
}
