/*
 * Measures one timer by its start time instead of counting down: elapsed time, fire time and
 * ratios are derived from that, the duration and the chosen clock. The owner calls Update
 * repeatedly, which reports progress and, once the fire time is reached, settles the state and
 * runs the completion action. Pausing and cancelling store the elapsed seconds in nullable fields
 * whose presence is itself the state. Once IsDone holds, Update, Pause, Resume and Cancel do
 * nothing.
 */
namespace Quorvel;

/// <summary>One named timer. Seconds, on scaled game time or on real time.</summary>
public sealed class TimerInfo
{
    private readonly Action? onComplete;
    private readonly Action<float>? onUpdate;
    private readonly EngineObject? autoDestroyOwner;
    /// <summary>
    /// Tells a timer that never had an owner from one whose owner is gone; only the latter is done.
    /// </summary>
    private readonly bool hasAutoDestroyOwner;
    private double startTime;
    private double lastUpdateTime;
    private float? timeElapsedBeforeCancel;
    private float? timeElapsedBeforePause;
    private int loopCount;

    /// <param name="count">Periods after which a looped timer is done; 0 = without end.</param>
    /// <param name="onUpdate">Told the elapsed seconds on every update.</param>
    /// <param name="autoDestroyOwner">Once it is destroyed, the timer ends without firing.</param>
    public TimerInfo(string name, float duration, int count, Action? onComplete, Action<float>? onUpdate = null, bool isLooped = false,
        bool usesRealTime = false, EngineObject? autoDestroyOwner = null)
    {
        Name = name;
        Duration = duration;
        Count = count;
        this.onComplete = onComplete;
        this.onUpdate = onUpdate;
        IsLooped = isLooped;
        UsesRealTime = usesRealTime;
        this.autoDestroyOwner = autoDestroyOwner;
        hasAutoDestroyOwner = autoDestroyOwner is not null;
        // Time runs from construction, not from the first update.
        startTime = lastUpdateTime = GetWorldTime();
    }

    public string Name { get; set; }

    public float Duration { get; set; }

    public int Count { get; set; }

    public bool IsLooped { get; set; }

    public bool IsCompleted { get; set; }

    public bool UsesRealTime { get; set; }

    public bool IsPaused => timeElapsedBeforePause.HasValue;

    public bool IsCancelled => timeElapsedBeforeCancel.HasValue;

    /// <summary>
    /// The loop count ends a looped timer: with Count 3 it is done after the third firing. One that
    /// isn't looped ends by IsCompleted at its first.
    /// </summary>
    public bool IsDone => IsCompleted || IsCancelled || (hasAutoDestroyOwner && !autoDestroyOwner.Alive()) || (Count >= 1 && loopCount >= Count);

    public bool UseLoopCount => Count > 0;

    public void Update()
    {
        if (IsDone)
            return;
        var now = GetWorldTime();
        if (IsPaused)
        {
            // A pause lengthens the period by its own length.
            startTime += now - lastUpdateTime;
            // Has to move along during a pause, or each update would add the whole pause again.
            // With start 10 and duration 5, paused right after the update at 12, updates at 13 and
            // 14 move the fire time from 15 to 17.
            lastUpdateTime = now;
            return;
        }
        lastUpdateTime = now;
        onUpdate?.Invoke(GetTimeElapsed());
        // Fires at most once per update, and a looped timer's next period counts from this update:
        // duration 1, started at 0 and fired at 1.3, is next due at 2.3.
        if (now < GetFireTime())
            return;

        // Settled first: an action that throws must not fire again in every frame.
        if (IsLooped)
            startTime = now;
        else
            IsCompleted = true;
        if (UseLoopCount)
            loopCount++;
        TimerUtility.sCurrentTimerName = Name;
        onComplete?.Invoke();
    }

    public void Cancel()
    {
        if (IsDone)
            return;
        // Read before the pause value is cleared, so that a paused timer is cancelled with the
        // time at which it was paused.
        timeElapsedBeforeCancel = GetTimeElapsed();
        timeElapsedBeforePause = null;
    }

    public void Pause()
    {
        if (!IsPaused && !IsDone)
            timeElapsedBeforePause = GetTimeElapsed();
    }

    public void Resume()
    {
        // Clearing the value is enough, since the updates during the pause have already moved
        // startTime.
        if (IsPaused && !IsDone)
            timeElapsedBeforePause = null;
    }

    public float GetTimeElapsed()
    {
        var now = GetWorldTime();
        // A late update reports no more than the full period: duration 2 looked at after 2.4
        // seconds gives 2.
        if (IsCompleted || now >= GetFireTime())
            return Duration;
        return timeElapsedBeforeCancel ?? timeElapsedBeforePause ?? (float)(now - startTime);
    }

    public float GetTimeRemaining() => Duration - GetTimeElapsed();

    /// <summary>
    /// Needs a Duration other than 0, since 0 / 0 gives NaN.
    /// </summary>
    public float GetRatioComplete() => GetTimeElapsed() / Duration;

    public float GetRatioRemaining() => GetTimeRemaining() / Duration;

    public double GetWorldTime() => UsesRealTime ? Time.RealNow : Time.Now;

    public double GetFireTime() => startTime + Duration;

    public float GetTimeDelta() => (float)(GetWorldTime() - lastUpdateTime);
}
