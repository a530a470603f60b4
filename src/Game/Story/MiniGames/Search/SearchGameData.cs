namespace Quorvel.MiniGame;

/// <summary>What has been found in a search. Things are known by their point: their place in the list of the room.</summary>
public sealed class SearchGameData(int target)
{
    private readonly List<int> findList = [];
    private int target = target;

    /// <summary>In the order of finding.</summary>
    public IReadOnlyList<int> FindList => findList;

    public bool IsFull() => findList.Count == target;

    /// <returns>False when it was found before.</returns>
    public bool FindItem(int itemPoint)
    {
        if (findList.Contains(itemPoint))
            return false;
        findList.Add(itemPoint);
        return true;
    }

    public void Clear()
    {
        findList.Clear();
        target = 0;
    }
}
