/// <summary>Small words over lists that the game's rules are written with. <see cref="ListUtil"/> has more of them.</summary>
public static class ListUtility
{
    public static List<T> FilterList<T>(IList<T> list, Func<T, bool> pred) => [.. list.Where(pred)];

    public static List<U> MapList<T, U>(IList<T> list, Func<T, U> handler)
    {
        var mapped = new List<U>(list.Count);
        foreach (var item in list)
            mapped.Add(handler(item));
        return mapped;
    }

    public static void MapList<T>(IList<T> list, Action<T> handler) => ForEach(list, handler);

    /// <summary>The first element is the start; an empty list gives the default.</summary>
    public static T? FoldList<T>(IList<T> list, Func<T, T, T> func) => list.Count == 0 ? default : list.Aggregate(func);

    public static S FoldList<T, S>(IList<T> list, S acc, Func<S, T, S> func) => list.Aggregate(acc, func);

    /// <summary>Keeps duplicates, in the order of the first list.</summary>
    public static List<T> IntersectList<T>(IList<T> l1, IList<T> l2) => [.. l1.Where(l2.Contains)];

    public static List<T> SubtractList<T>(List<T> l1, IList<T> l2) => [.. l1.Where(item => !l2.Contains(item))];

    /// <summary>False for an empty list.</summary>
    public static bool IsAllElementsSame<T>(IList<T> list) where T : IComparable<T> =>
        list.Count > 0 && list.All(item => item.CompareTo(list[0]) == 0);

    public static bool IsAllElementsSatisfied<T>(IList<T> list, Func<T, bool> pred) => list.All(pred);

    public static bool IsAnyElementSatisfied<T>(IEnumerable<T> source, Func<T, bool> pred) => source.Any(pred);

    public static void FillElements<T>(IList<T> list, T element)
    {
        for (var i = 0; i < list.Count; i++)
            list[i] = element;
    }

    public static List<int> FindAllIndexes<T>(IList<T> list, T element) where T : IComparable<T> =>
        FindAllIndexes(list, item => element.CompareTo(item) == 0);

    public static List<int> FindAllIndexes<T>(IList<T> list, Func<T, bool> pred) =>
        [.. Enumerable.Range(0, list.Count).Where(i => pred(list[i]))];

    /// <summary>-1 when there is none.</summary>
    public static int Find<T>(IList<T> list, Func<T, bool> pred)
    {
        for (var i = 0; i < list.Count; i++)
            if (pred(list[i]))
                return i;
        return -1;
    }

    public static T? FindFirstOrDefault<T>(IList<T> list, Func<T, bool> pred) => list.FirstOrDefault(pred);

    public static T? FindLastOrDefault<T>(IList<T> list, Func<T, bool> pred) => list.LastOrDefault(pred);

    public static T? FirstOrDefaultCustom<T>(IEnumerable<T> source, Func<T, bool> pred) => source.FirstOrDefault(pred);

    public static bool IsContainElement<T>(IList<T> list, T element) where T : notnull => list.Any(item => item.Equals(element));

    public static bool IsContainAllElements<T>(IList<T> superList, IList<T> subList) => subList.All(superList.Contains);

    public static int GetElementCount<T>(IList<T> list, T element) where T : IComparable<T> => list.Count(item => element.CompareTo(item) == 0);

    public static int GetElementCount<T>(IEnumerable<T> source, Func<T, bool> pred) => source.Count(pred);

    public static int GetElementCount<T>(IEnumerable<T> source) => source.Count();

    public static int CountElements<T>(IList<T> list, Func<T, bool> pred) => list.Count(pred);

    public static bool IsEqualLists<T>(IList<T> l1, IList<T> l2) where T : IComparable<T> =>
        l1.Count == l2.Count && l1.Zip(l2).All(pair => pair.First.CompareTo(pair.Second) == 0);

    public static void ForEach<T>(IList<T> list, Action<T> handler)
    {
        for (var i = 0; i < list.Count; i++)
            handler(list[i]);
    }

    public static void ForEachCustom<T>(IEnumerable<T> source, Action<T> handler)
    {
        foreach (var item in source)
            handler(item);
    }

    public static List<T> ToListCustom<T>(IEnumerable<T> source) => [.. source];

    public static T[] ToArrayCustom<T>(IEnumerable<T> source) => [.. source];

    /// <summary>From start up to, but without, end.</summary>
    public static List<int> CreateIntList(int start, int end) => [.. Enumerable.Range(start, end - start)];

    public static List<int> CreateIntList(int value, int start, int end) => [.. Enumerable.Repeat(value, end - start)];

    /// <summary>In place: only what the other list has too stays.</summary>
    public static void RemoveDifferenceSet<T>(IList<T> superList, IList<T> subList) where T : notnull
    {
        for (var i = superList.Count - 1; i >= 0; i--)
            if (!IsContainElement(subList, superList[i]))
                superList.RemoveAt(i);
    }

    public static void AddElementsToList<T>(IList<T> listDst, IList<T>? listSrc)
    {
        if (listSrc is not null)
            ForEach(listSrc, listDst.Add);
    }

    public static void RemoveAllNull<T>(List<T> list) => list.RemoveAll(item => item is null);

    public static T RandomOne<T>(IList<T> list) => list[Random.Shared.Next(list.Count)];

    /// <summary>One draw; if it hits what is to be avoided, its neighbour is taken, whatever that is.</summary>
    public static T RandomOneAvoid<T>(IList<T>? list, T avoid, T fallback)
    {
        if (list is null or { Count: 0 })
            return fallback;
        var drawn = Random.Shared.Next(list.Count);
        return Equals(list[drawn], avoid) ? list[(drawn + 1) % list.Count] : list[drawn];
    }

    public static T? FirstOneOrDef<T>(List<T> list) => list.FirstOrDefault();

    public static T? LastOneOrDef<T>(List<T> list) => list.LastOrDefault();

    public static void DoWhenFirstExist<T>(List<T> list, Action<T> handler)
    {
        if (list.Count > 0)
            handler(list[0]);
    }

    /// <summary>Of several equal ones the first.</summary>
    public static T? FindMaxItem<T>(IList<T>? list, Comparison<T> comparison)
    {
        if (list is null or { Count: 0 })
            return default;
        var best = list[0];
        foreach (var item in list)
            if (comparison(best, item) < 0)
                best = item;
        return best;
    }

    public static T? FindMinItem<T>(IList<T>? list, Comparison<T> comparison) => FindMaxItem(list, (one, other) => -Math.Sign(comparison(one, other)));

    public static IEnumerable<U> MapDelay<T, U>(IEnumerable<T> source, Func<T, U> handler) => source.Select(handler);

    public static IEnumerable<T> FilterDelay<T>(IEnumerable<T> source, Func<T, bool> pred) => source.Where(pred);

    /// <summary>The index is the element's place in the source.</summary>
    public static IEnumerable<(int Index, T Item)> FilterDelayWithIndex<T>(IEnumerable<T> source, Func<T, bool> pred) =>
        source.Index().Where(pair => pred(pair.Item));

    public static IEnumerable<TResult> SelectManyCustom<T, TResult>(IEnumerable<T> source, Func<T, IEnumerable<TResult>> selector) =>
        source.SelectMany(selector);

    public static IEnumerable<T> ToSingleIEnumerable<T>(T o)
    {
        yield return o;
    }
}
