namespace Quorvel;

/// <summary>
/// Timers by name. Normal ones advance once a frame; logic ones keep the order in which they were added and advance only when their user
/// calls <see cref="UpdateLogic"/>. What is added or cancelled counts from the next update on, so timers' actions may do both.
/// </summary>
public sealed class TimerUtility : Singleton<TimerUtility>
{
    private readonly TimerFamily normal = new();
    private readonly TimerFamily logic = new();

    /// <summary>What file times count from.</summary>
    public static readonly DateTime Zero = DateTime.FromFileTimeUtc(0);

    /// <summary>The timer whose action ran last or is running.</summary>
    public static string sCurrentTimerName { get; internal set; } = "";

    /// <summary>What Unix times count from.</summary>
    public static DateTime TSZero => DateTime.UnixEpoch;

    /// <param name="ts">Unix seconds.</param>
    public static DateTime FromTimestampUtc(double ts) => TSZero.AddSeconds(ts);

    /// <summary>Unix seconds with their fraction; negative before 1970.</summary>
    public static double GetTimestamp(DateTime dt) => (dt.ToUniversalTime() - TSZero).TotalSeconds;

    public static long GetTimestampL(DateTime dt) => (long)GetTimestamp(dt);

    /// <summary>1 when the first falls on a later UTC day, -1 on an earlier one, 0 on the same.</summary>
    public static int DayCompareUtc(DateTime ldt, DateTime rdt) => ldt.ToUniversalTime().Date.CompareTo(rdt.ToUniversalTime().Date);

    /// <summary>Refused without a word while a timer of that name is active or waiting.</summary>
    public void Add(TimerInfo timer, bool isLogic) => (isLogic ? logic : normal).Add(timer);

    /// <summary>At the next update, which can still come in this frame.</summary>
    public void AddNextFrame(Action callBack, EngineObject? autoDestroyOwner = null) =>
        Add(new TimerInfo(Guid.NewGuid().ToString(), 0, 0, callBack, autoDestroyOwner: autoDestroyOwner), isLogic: false);

    /// <summary>Runs at once, and answers the empty text, when there is nothing to wait for.</summary>
    public string AddDelay(string name, float duration, Action onComplete, EngineObject? autoDestroyOwner = null)
    {
        if (duration <= 0)
        {
            onComplete();
            return "";
        }
        Add(new TimerInfo(name, duration, 0, onComplete, autoDestroyOwner: autoDestroyOwner), isLogic: false);
        return name;
    }

    public void AddDelayLogic(string name, float duration, Action onComplete, EngineObject? autoDestroyOwner = null) =>
        Add(new TimerInfo(name, duration, 0, onComplete, autoDestroyOwner: autoDestroyOwner), isLogic: true);

    public void Cancel(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return;
        normal.Cancel(name);
        logic.Cancel(name);
    }

    /// <summary>Waiting ones don't count yet; cancelled ones count until the next update.</summary>
    public bool IsTimerExist(string name) => (normal.Find(name) ?? logic.Find(name)) is not null;

    public void Pause(string name) => (normal.Find(name) ?? logic.Find(name))?.Pause();

    public void Resume(string name) => (normal.Find(name) ?? logic.Find(name))?.Resume();

    public void CancelAllTimers()
    {
        normal.CancelAll();
        logic.CancelAll();
    }

    public void CancelAllLogicTimers() => logic.CancelAll();

    public void UpdateLogic() => logic.Update();

    protected override void OnUpdate() => normal.Update();

    private sealed class TimerFamily
    {
        private readonly List<TimerInfo> active = [];
        private readonly List<TimerInfo> waiting = [];
        private readonly HashSet<string> cancelled = [];

        public TimerInfo? Find(string name) => active.Find(timer => timer.Name == name);

        public void Add(TimerInfo timer)
        {
            if (waiting.Exists(other => other.Name == timer.Name) || (Find(timer.Name) is not null && !cancelled.Contains(timer.Name)))
                return;
            waiting.Add(timer);
        }

        public void Cancel(string name)
        {
            if (Find(name) is { } timer)
            {
                timer.Cancel();
                cancelled.Add(name);
            }
            waiting.RemoveAll(other => other.Name == name);
        }

        public void CancelAll()
        {
            foreach (var timer in active)
                timer.Cancel();
            active.Clear();
            waiting.Clear();
            cancelled.Clear();
        }

        public void Update()
        {
            if (active.Count + waiting.Count == 0)
                return;
            if (cancelled.Count > 0)
                active.RemoveAll(timer => cancelled.Contains(timer.Name));
            cancelled.Clear();
            active.AddRange(waiting);
            waiting.Clear();
            // An action can cancel all timers, which empties the list under the loop.
            for (var i = 0; i < active.Count; i++)
                try { active[i].Update(); }
                catch (Exception exception) { Fablet.Engine.Log.Exception(exception); }
            active.RemoveAll(static timer => timer.IsDone);
        }
    }
}
