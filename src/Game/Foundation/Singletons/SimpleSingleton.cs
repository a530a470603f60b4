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
            SimpleSingletons.Add(static () => instance?.Destroy());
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

    /// <summary>Makes the instance come into being at a chosen moment.</summary>
    public void Touch() { }

    protected virtual void Init() { }

    /// <summary>The next access makes a fresh one.</summary>
    public virtual void Destroy() => instance = null;
}

/// <summary>Lets a test begin with none of the managers of the one before.</summary>
internal static class SimpleSingletons
{
    private static readonly HashSet<Action> Endings = [];

    internal static void Add(Action end) => Endings.Add(end);

    internal static void DestroyAll()
    {
        foreach (var end in Endings.ToArray())
            end();
        Endings.Clear();
    }
}
