namespace Quorvel;

/// <summary>Calls an action once after some seconds of game time. The answered id cancels it; due actions run in the order of their times.</summary>
public sealed class OrvaneTimer : Singleton<OrvaneTimer>
{
    /// <summary>Stands for no timer.</summary>
    public const int InvalidTimerIndex = int.MinValue;

    private readonly List<PendingTimer> waiting = [];
    private readonly List<PendingTimer> due = [];
    private int lastId;

    public int StartTimer(float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        StartTimerInternal(false, null, seconds, action, executeNowWithZeroDelay);

    /// <param name="host">If it is destroyed before the time is up, nothing is called.</param>
    public int StartTimer(Component host, float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        StartTimerInternal(true, host, seconds, action, executeNowWithZeroDelay);

    public int StartTimerInternal(bool hasHost, Component? host, float seconds, Action? action, bool executeNowWithZeroDelay)
    {
        if (action is null)
            return InvalidTimerIndex;
        if (seconds <= 0 && executeNowWithZeroDelay)
        {
            action();
            return InvalidTimerIndex;
        }
        var timer = ObjectPool.Instance.Alloc<PendingTimer>()!;
        timer.Id = ++lastId;
        timer.TriggerTime = Time.Now + seconds;
        timer.Action = action;
        timer.HasHost = hasHost;
        timer.Host = host;
        waiting.Add(timer);
        return timer.Id;
    }

    public void StopTimer(int timerId)
    {
        LogUtil.Warning($"stop timer {timerId}");
        if (waiting.Find(timer => timer.Id == timerId) is { } found)
            found.Action = null;
    }

    /// <summary>Not from a timer's own action.</summary>
    public void ClearALL()
    {
        waiting.Clear();
        due.Clear();
    }

    protected override void OnUpdate()
    {
        if (waiting.Count == 0)
            return;
        for (var i = waiting.Count - 1; i >= 0; i--)
        {
            var timer = waiting[i];
            if (timer.Action is not null && Time.Now < timer.TriggerTime)
                continue;
            waiting.RemoveAt(i);
            due.Add(timer);
        }
        if (due.Count == 0)
            return;

        due.Sort(static (one, other) => (one.TriggerTime, one.Id).CompareTo((other.TriggerTime, other.Id)));
        foreach (var timer in due)
        {
            try
            {
                if (!timer.HasHost || timer.Host.Alive())
                    timer.Action?.Invoke();
            }
            catch (Exception exception)
            {
                LogUtil.Error($"[TimerWorker]Timer Crash {timer.Action?.Method.Name} withHost:{timer.Host} Reason:{exception}");
            }
            timer.Action = null;
            timer.Host = null;
            ObjectPool.Instance.Recycle(timer);
        }
        due.Clear();
    }

    private sealed class PendingTimer
    {
        public int Id;
        public double TriggerTime;

        /// <summary>Null once cancelled.</summary>
        public Action? Action;

        public bool HasHost;
        public Component? Host;
    }
}

public static class OrvaneTimerExtensions
{
    public static int AttachTimer(this Component host, float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        OrvaneTimer.Instance.StartTimer(host, seconds, action, executeNowWithZeroDelay);
}
