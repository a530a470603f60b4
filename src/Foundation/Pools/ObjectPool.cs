namespace Quorvel;

/// <summary>Told when a pooled object changes hands.</summary>
public interface IObjectPoolCallbackHandler
{
    void OnSpawn();

    void OnDespawn();
}

/// <summary>Spare objects by their run-time class, for code that would otherwise allocate in every frame. Main thread only.</summary>
public sealed class ObjectPool : SimpleSingleton<ObjectPool>
{
    private readonly Dictionary<Type, SingleTypeObjectPool> pools = [];

    public T? Alloc<T>() where T : class, new() => PoolOf(typeof(T)).Alloc<T>();

    public void Recycle(object instance) => PoolOf(instance.GetType()).Recycle(instance);

    public void Clear() => pools.Clear();

    private SingleTypeObjectPool PoolOf(Type type) => pools.TryGetValue(type, out var pool) ? pool : pools[type] = new SingleTypeObjectPool();
}

/// <summary>The spare objects of one class, the oldest first.</summary>
public sealed class SingleTypeObjectPool
{
    private readonly Queue<object> spare = new();

    /// <summary>Null when the oldest spare object is of another class.</summary>
    public T? Alloc<T>() where T : class, new()
    {
        var instance = spare.TryDequeue(out var found) ? found as T : new T();
        (instance as IObjectPoolCallbackHandler)?.OnSpawn();
        return instance;
    }

    public void Recycle(object instance)
    {
        foreach (var other in spare)
            if (ReferenceEquals(other, instance))
                return;
        (instance as IObjectPoolCallbackHandler)?.OnDespawn();
        spare.Enqueue(instance);
    }

    public void Clear() => spare.Clear();
}
