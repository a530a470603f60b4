/*
 * Keeps one-shot timers as pooled records and fires them by the clock its caller passes in. A
 * record starts in the waiting list, and cancelling only marks it there. Update moves marked and
 * due records into lists of their own, recycles the cancelled ones and then runs the rest by
 * trigger time. Selection is over before the first action runs, so a timer started by an action
 * waits for the next update at least.
 */
namespace Quorvel;

/// <summary>The timers of <see cref="OrvaneTimer"/>. An update has three steps: find those that are due, let go of the others that ended, run.</summary>
public sealed class OrvaneTimerWorkerMono
{
    /// <summary>Stands for no timer.</summary>
    public const int InvalidTimerIndex = int.MinValue;

    private readonly List<PendingTimer> waiting = [];
    private readonly List<PendingTimer> due = [];
    private readonly List<PendingTimer> cancelled = [];
    private int lastId;

    /// <param name="hostBehavior">With <paramref name="hasHost"/>: once it is destroyed, nothing is called.</param>
    /// <returns>The id for <see cref="CancelTimer"/>.</returns>
    public int StartTimer(double current, float seconds, Action? action, bool hasHost = false, Component? hostBehavior = null)
    {
        if (action is null)
            return InvalidTimerIndex;
        // The record may have been used before, so each field is set here except IsCancelled,
        // which Recycle has cleared.
        var timer = ObjectPool.Instance.Alloc<PendingTimer>()!;
        timer.Guid = ++lastId;
        timer.TriggerTime = current + seconds;
        timer.Action = action;
        timer.HasHost = hasHost;
        timer.HostBehavior = hostBehavior;
        waiting.Add(timer);
        return timer.Guid;
    }

    public void StopTimer(int timerGuid) => CancelTimer(timerGuid);

    /// <summary>
    /// Only waiting timers are searched, so the id of one that has ended finds nothing, even though
    /// its pooled record still holds that number.
    /// </summary>
    public void CancelTimer(int timerGuid) => waiting.Find(timer => timer.Guid == timerGuid)?.IsCancelled = true;

    /// <summary>Not from a timer's own action.</summary>
    public void ClearAll()
    {
        waiting.Clear();
        // InvokeTimer enumerates this list while actions run; clearing it from one of them would
        // make the enumeration throw.
        due.Clear();
        cancelled.Clear();
    }

    public void Update(float delta, double current)
    {
        if (waiting.Count == 0)
            return;
        SelectTimer(current);
        DelayDelTimer();
        InvokeTimer();
    }

    public void SelectTimer(double current)
    {
        // Backwards, because RemoveAt shifts only entries that were already looked at.
        for (var i = waiting.Count - 1; i >= 0; i--)
        {
            var timer = waiting[i];
            // Cancelled timers leave at once, whatever their time. A trigger time equal to the
            // current one is due.
            if (!timer.IsCancelled && current < timer.TriggerTime)
                continue;
            waiting.RemoveAt(i);
            (timer.IsCancelled ? cancelled : due).Add(timer);
        }
    }

    public void DelayDelTimer()
    {
        cancelled.ForEach(Recycle);
        cancelled.Clear();
    }

    public void InvokeTimer()
    {
        if (due.Count == 0)
            return;
        // Selection collected the timers from back to front, and List.Sort doesn't keep equal
        // entries in order, so the rising Guid decides between equal times.
        due.Sort(static (one, other) => (one.TriggerTime, one.Guid).CompareTo((other.TriggerTime, other.Guid)));
        foreach (var timer in due)
        {
            // Caught per timer, so that one failing action neither stops the others nor keeps its
            // own record from being recycled.
            try
            {
                if (!timer.HasHost || timer.HostBehavior.Alive())
                    timer.Action?.Invoke();
            }
            catch (Exception exception)
            {
                LogUtil.Error($"[TimerWorker]Timer Crash {timer.Action?.Method.Name} withHost:{timer.HostBehavior} Reason:{exception}");
            }
            Recycle(timer);
        }
        due.Clear();
    }

    private static void Recycle(PendingTimer timer)
    {
        // Dropped so that a pooled record keeps neither the action's captured objects nor the host
        // in memory.
        timer.Action = null;
        timer.HostBehavior = null;
        timer.IsCancelled = false;
        ObjectPool.Instance.Recycle(timer);
    }

    private sealed class PendingTimer
    {
        public double TriggerTime;
        public Action? Action;
        public bool HasHost;
        public Component? HostBehavior;
        public bool IsCancelled;
        public int Guid;
    }
}
