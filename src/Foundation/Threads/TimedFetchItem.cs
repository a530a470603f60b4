namespace Quorvel;

/// <summary>A value that is fetched anew after an interval. Times are seconds on the caller's clock.</summary>
public sealed class TimedFetchItem<T>(float interval)
{
    private float nextFetchTime;

    public T? Item { get; private set; }

    public bool HasFetchedNewValue { get; private set; }

    public bool NeedFetch(float currentTime) => !HasFetchedNewValue && nextFetchTime < currentTime;

    /// <summary>No further fetch is asked for until <see cref="Reset"/>.</summary>
    public void Fetch(T newValue, float currentTime)
    {
        Item = newValue;
        HasFetchedNewValue = true;
    }

    public void FetchWithoutStop(T newValue, float currentTime)
    {
        Item = newValue;
        nextFetchTime = currentTime + interval;
    }

    public void Reset(float currentTime)
    {
        HasFetchedNewValue = false;
        Item = default;
        nextFetchTime = currentTime + interval;
    }
}
