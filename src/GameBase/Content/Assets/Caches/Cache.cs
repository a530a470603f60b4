namespace Quorvel.Assets;

public interface ICache
{
    /// <summary>A part or a multiple of the limit: a weak device keeps less, down to nothing.</summary>
    void SetRate(float rate);

    /// <summary>Lets go of some when there are too many.</summary>
    void ClearCache();

    void ClearAll();
}

/// <summary>
/// Keeps the assets that are asked for most, by the path that they were loaded from. When there are too many, the least used go; young
/// ones stay, since the view that asked for them may still be under construction.
/// </summary>
/// <param name="capacity">How many there is room for at first.</param>
public class Cache<T>(int limit, int capacity = 8) : ICache where T : class
{
    protected const string LogTag = "[ResourcesCache]";

    private const long YoungMilliseconds = 10_000;

    private int limit = limit;
    private float rate = 1;

    protected Dictionary<string, CacheItem> Items { get; } = new(capacity);

    protected int Unload_Limit => (int)(limit * rate);

    public int Count => Items.Count;

    public static Cache<T> Create(int limit, int capacity) => new(limit, capacity);

    public void SetLimit(int limit) => this.limit = limit;

    public void SetRate(float rate) => this.rate = rate;

    /// <summary>Counts a use. Null for what isn't kept, or has been destroyed.</summary>
    public T? Get(string key)
    {
        if (!Items.TryGetValue(key, out var item))
            return null;
        if (item.Value is EngineObject asset && !asset.Alive())
        {
            Items.Remove(key);
            return null;
        }
        item.UseCount++;
        return item.Value;
    }

    /// <param name="overwrite">False: what is kept under the key stays.</param>
    /// <returns>False when it stayed, and for an empty key.</returns>
    public virtual bool Add(string key, T value, bool overwrite = true)
    {
        if (key.Length == 0 || (!overwrite && Items.ContainsKey(key)))
            return false;
        ClearCache();
        if (Unload_Limit > 0)
            Items[key] = new CacheItem(value);
        return true;
    }

    /// <summary>False when nothing was kept under the key.</summary>
    public virtual bool Remove(string key) => Items.Remove(key);

    public virtual void ClearCache()
    {
        if (Count <= Unload_Limit)
            return;
        foreach (var (key, item) in Items.OrderBy(static item => item.Value.UseCount).Take(Unload_Limit / 2).ToList())
            if (!item.IsYoung)
                Items.Remove(key);
    }

    public virtual void ClearAll() => Items.Clear();

    protected sealed class CacheItem(T value)
    {
        public T Value { get; } = value;

        public int UseCount { get; set; } = 1;

        public long AddTime { get; } = Platform.Current.ElapsedMilliseconds;

        public bool IsYoung => Platform.Current.ElapsedMilliseconds - AddTime < YoungMilliseconds;
    }
}
