namespace Quorvel;

/// <summary>A manager without a place in the scene. Main thread only.</summary>
public abstract class SimpleSingleton<T> where T : SimpleSingleton<T>, new()
{
    private static T? instance;

    public static T Instance
    {
        get
        {
            if (instance is not null)
                return instance;
            // Stored first: what Init calls may ask for the instance.
            instance = new T();
            SimpleSingletons.Add(static () => instance?.Destroy(), instance.IsOfPlayer);
            try
            {
                instance.Init();
            }
            catch
            {
                instance = null;
                throw;
            }
            return instance;
        }
    }

    public static bool HasInstance() => instance is not null;

    /// <summary>The instance knows something about the player: when another player logs in, a fresh one takes its place.</summary>
    protected virtual bool IsOfPlayer => false;

    /// <summary>Makes the instance come into being at a chosen moment.</summary>
    public void Touch() { }

    protected virtual void Init() { }

    /// <summary>The next access makes a fresh one.</summary>
    public virtual void Destroy() => instance = null;
}

/// <summary>
/// Whatever is remembered in static fields says here how it ends: with the run, after which a test begins the next one, or already when
/// another player logs in. Main thread only.
/// </summary>
public static class SimpleSingletons
{
    private static readonly List<(Action End, bool IsOfPlayer)> Endings = [];

    /// <param name="end">Kept for all runs; the same one counts once. Those that came last are called first.</param>
    public static void Add(Action end, bool isOfPlayer = false)
    {
        if (!Endings.Contains((end, isOfPlayer)))
            Endings.Add((end, isOfPlayer));
    }

    internal static void DestroyAll() => End(static _ => true);

    internal static void EndPlayer() => End(static ending => ending.IsOfPlayer);

    private static void End(Predicate<(Action End, bool IsOfPlayer)> which)
    {
        foreach (var (end, _) in Endings.FindAll(which).AsEnumerable().Reverse())
            end();
    }
}
