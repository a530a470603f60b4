namespace Quorvel;

/// <summary>Calls an action once after some seconds of game time. The answered id cancels it; due actions run in the order of their times.</summary>
public sealed class OrvaneTimer : Singleton<OrvaneTimer>
{
    private readonly OrvaneTimerWorkerMono worker = new();

    public int StartTimer(float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        StartTimerInternal(false, null, seconds, action, executeNowWithZeroDelay);

    /// <param name="host">If it is destroyed before the time is up, nothing is called.</param>
    public int StartTimer(Component host, float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        StartTimerInternal(true, host, seconds, action, executeNowWithZeroDelay);

    public int StartTimerInternal(bool hasHost, Component? host, float seconds, Action? action, bool executeNowWithZeroDelay)
    {
        if (seconds > 0 || !executeNowWithZeroDelay)
            return worker.StartTimer(Time.Now, seconds, action, hasHost, host);
        action?.Invoke();
        return OrvaneTimerWorkerMono.InvalidTimerIndex;
    }

    public void StopTimer(int timerId)
    {
        LogUtil.Warning($"stop timer {timerId}");
        worker.StopTimer(timerId);
    }

    /// <summary>Not from a timer's own action.</summary>
    public void ClearALL() => worker.ClearAll();

    protected override void OnUpdate() => worker.Update(Time.Delta, Time.Now);
}

public static class OrvaneTimerExtensions
{
    public static int AttachTimer(this Component host, float seconds, Action? action, bool executeNowWithZeroDelay = false) =>
        OrvaneTimer.Instance.StartTimer(host, seconds, action, executeNowWithZeroDelay);
}
