namespace Quorvel;

/// <summary>
/// Timers on a clock of their owner's, who calls <see cref="Update"/>: for what the game's time does not drive. Due actions run in the order
/// of their times, those of one time in the order of their start.
/// </summary>
public sealed class OrvaneTimerWorker
{
    private readonly Dictionary<int, Action> actions = [];
    private readonly PriorityQueue<int, (float TriggerTime, int Id)> waiting = new();
    private readonly List<(float TriggerTime, int Id)> started = [];
    private int lastId;

    /// <returns>The id for <see cref="StopTimer"/>.</returns>
    public int StartTimer(float current, float seconds, Action action)
    {
        actions.Add(++lastId, action);
        started.Add((current + seconds, lastId));
        return lastId;
    }

    public void StopTimer(int timerId)
    {
        if (actions.Remove(timerId))
            LogUtil.Warning($"remove {timerId}");
    }

    public void ClearAll()
    {
        actions.Clear();
        waiting.Clear();
        started.Clear();
    }

    public void Update(float delta, float current)
    {
        // What an action starts waits for the next update, however short its time is.
        foreach (var timer in started)
            waiting.Enqueue(timer.Id, timer);
        started.Clear();
        while (waiting.TryPeek(out var id, out var due) && due.TriggerTime <= current)
        {
            waiting.Dequeue();
            if (!actions.Remove(id, out var action))
                continue;
            try
            {
                action();
            }
            catch (Exception exception)
            {
                LogUtil.Error($"Timer Crash {action.Method.Name}");
                Log.Exception(exception);
            }
        }
    }
}
