namespace Quorvel;

/// <summary>Shuffles and picks with the game's shared generator.</summary>
public static class SortAlgorithm
{
    public static void DoSwitch<T>(IList<T> list, int i, int j) => (list[i], list[j]) = (list[j], list[i]);

    public static void Shuffle<T>(IList<T> list)
    {
        for (var last = list.Count - 1; last >= 1; last--)
            DoSwitch(list, last, VuzozRandom.Range(0, last + 1));
    }

    /// <summary>The list itself when it holds no more than that; else the list is left in another order.</summary>
    public static IList<T> GetRandomMembers<T>(IList<T> list, int count)
    {
        if (count >= list.Count)
            return list;
        var members = new List<T>();
        for (var index = list.Count - 1; index >= list.Count - count; index--)
        {
            DoSwitch(list, index, VuzozRandom.Range(0, index + 1));
            members.Add(list[index]);
        }
        return members;
    }

    /// <summary>The index of one element that fits; -1 when none does.</summary>
    public static int RandAccept<T>(IList<T> list, Func<T, bool> pred)
    {
        var fitting = ListUtility.FindAllIndexes(list, pred);
        // Drawn in any case: what follows must not depend on whether one fitted.
        var drawn = VuzozRandom.Range(0, fitting.Count);
        return fitting.Count == 0 ? -1 : fitting[drawn];
    }
}
