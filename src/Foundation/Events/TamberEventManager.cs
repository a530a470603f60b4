namespace Quorvel;

/// <summary>Base of all events. The payload stands in public fields.</summary>
public abstract class TamberGameEvent;

/// <summary>
/// The one bus for loose notifications. Handlers run at once, in the order in which they were added; an exception in one ends
/// the dispatch and reaches the publisher. Components hear them while they are enabled, by <see cref="Listen"/>. Main thread only.
/// </summary>
public static class TamberEventManager
{
    private static readonly Dictionary<Type, EventDelegate[]> Chains = [];
    private static readonly Dictionary<Delegate, EventDelegate> Wrappers = [];

    static TamberEventManager() => SimpleSingletons.Add(Clear);

    public delegate void EventDelegate<in T>(T raised) where T : TamberGameEvent;

    public delegate void EventDelegate(TamberGameEvent raised);

    /// <summary>The same method of the same object is registered once, however often it is added.</summary>
    /// <param name="igoreExist">Silences all handlers of this event that were there before.</param>
    public static void AddListener<T>(EventDelegate<T> handler, bool igoreExist = false) where T : TamberGameEvent
    {
        EventDelegate wrapper = raised => handler((T)raised);
        if (!Wrappers.TryAdd(handler, wrapper))
            return;
        // A running dispatch holds the old chain, so chains are replaced, never changed.
        Chains[typeof(T)] = igoreExist || !Chains.TryGetValue(typeof(T), out var chain) ? [wrapper] : [.. chain, wrapper];
    }

    /// <summary>For components, in <see cref="Component.OnEnable"/>: the handler is called until the component is disabled or destroyed.</summary>
    public static void Listen<T>(this Component listener, EventDelegate<T> handler) where T : TamberGameEvent
    {
        // What was destroyed is disabled at the end of the frame only. The one that takes its place may listen by then, with the same static method.
        EventDelegate<T> ear = raised =>
        {
            if (listener.Alive())
                handler(raised);
        };
        AddListener(ear);
        listener.UntilDisabled(() => RemoveListener(ear));
    }

    public static void RemoveListener<T>(EventDelegate<T> handler) where T : TamberGameEvent
    {
        if (!Wrappers.Remove(handler, out var wrapper) || !Chains.TryGetValue(typeof(T), out var chain))
            return;
        var rest = Array.FindAll(chain, other => other != wrapper);
        if (rest.Length == 0)
            Chains.Remove(typeof(T));
        else
            Chains[typeof(T)] = rest;
    }

    /// <summary>Reaches the handlers of the class named at the call, not those of base or derived classes.</summary>
    public static void Raise<T>(T raised) where T : TamberGameEvent => Dispatch(typeof(T), raised);

    /// <summary>Reaches the handlers of the event's own class.</summary>
    public static void Raise(TamberGameEvent raised) => Dispatch(raised.GetType(), raised);

    public static void Clear()
    {
        Chains.Clear();
        Wrappers.Clear();
    }

    private static void Dispatch(Type type, TamberGameEvent raised)
    {
        if (!Chains.TryGetValue(type, out var chain))
            return;
        foreach (var handler in chain)
            handler(raised);
    }
}
