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
            var before = WindowManager.Instance?.OpeningWindow;
            try
            {
                next.Action();
                return;
            }
            catch (Exception exception)
            {
                // Nothing opened that would ever release the queue.
                Log.Exception(exception);
                if (WindowManager.Instance?.OpeningWindow == before)
                    IsShowingPops = false;
                else
                    return;
            }
        }
    }

    /// <summary>The reward popup calls it when it closes, and whoever could not open one.</summary>
    public void ClosePop()
    {
        IsShowingPops = false;
        RefreshPopCache();
    }

    public static int GetPriority(PopViewType type) => type == PopViewType.CommonReward ? 10 : 0;

    public static void ForceClosePop() => TamberEventManager.Raise(new ForceClosePopEvent());
}
