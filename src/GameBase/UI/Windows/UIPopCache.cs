using Quorvel;

/// <summary>Kinds of reward popups, by which the queue orders them.</summary>
public enum PopViewType
{
    RewardTip,
    CommonReward,
}

/// <summary>Reward popups close themselves.</summary>
public sealed class ForceClosePopEvent : TamberGameEvent;

/// <summary>Brings reward popups on one after the other, the weightier kind first. A popup releases the queue by <see cref="ClosePop"/> when it closes.</summary>
public sealed class UIPopCache : SimpleSingleton<UIPopCache>
{
    private readonly List<(int Priority, Action Action)> waiting = [];

    public bool IsShowingPops { get; private set; }

    /// <param name="action">Loads and opens the popup.</param>
    public void AddPopsDict(PopViewType type, Action action)
    {
        waiting.Add((GetPriority(type), action));
        RefreshPopCache();
    }

    public void RefreshPopCache()
    {
        while (!IsShowingPops && waiting.Count > 0)
        {
            var next = waiting.MaxBy(entry => entry.Priority);
            waiting.Remove(next);
            // Busy before the action runs, since it may add or close popups itself.
            IsShowingPops = true;
            var before = WindowManager.OpenedCount;
            try { next.Action(); }
            catch (Exception exception) { Log.Exception(exception); }
            // Without a popup nothing would ever release the queue.
            if (WindowManager.OpenedCount == before)
                IsShowingPops = false;
        }
    }

    /// <summary>Reward popups call this when they close.</summary>
    public void ClosePop()
    {
        IsShowingPops = false;
        RefreshPopCache();
    }

    /// <summary>The popup on screen is gone without a word. The next one comes with the next that is added.</summary>
    internal void Release() => IsShowingPops = false;

    protected override bool IsOfPlayer => true;

    public static int GetPriority(PopViewType type) => type == PopViewType.CommonReward ? 10 : 0;

    public static void ForceClosePop() => TamberEventManager.Raise(new ForceClosePopEvent());
}
