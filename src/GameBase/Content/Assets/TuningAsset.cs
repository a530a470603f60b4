namespace Quorvel;

/// <summary>
/// Values that designers tune without touching code: one record a class, loaded on first use from "Settings/" and the class's name.
/// A missing one is asked for again at the next access.
/// </summary>
public abstract class TuningAsset<T> : EngineObject where T : TuningAsset<T>, new()
{
    private static T? instance, untuned;

    public static T? Instance
    {
        get
        {
            if (instance.Alive())
                return instance;
            SimpleSingletons.Add(Clear);
            return instance = ResourcesAsset.Load<T>("Settings/" + typeof(T).Name);
        }
    }

    /// <summary>The record, or one with nothing tuned while it is missing.</summary>
    public static T Current => Instance ?? (untuned ??= new T());

    /// <summary>The next access loads it anew.</summary>
    public static void Clear() => instance = null;
}
