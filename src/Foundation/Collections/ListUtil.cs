/// <summary>Words over lists beside those of <see cref="ListUtility"/>; where both have one, it is the same.</summary>
public static class ListUtil
{
    public static List<T> FilterList<T>(IList<T> list, Func<T, bool> pred) => ListUtility.FilterList(list, pred);

    public static List<U> MapList<T, U>(IList<T> list, Func<T, U> handler) => ListUtility.MapList(list, handler);

    public static T? FoldList<T>(IList<T> list, Func<T, T, T> func) => ListUtility.FoldList(list, func);

    public static S FoldList<T, S>(IList<T> list, S acc, Func<S, T, S> func) => ListUtility.FoldList(list, acc, func);

    public static List<T> IntersectList<T>(IList<T> l1, IList<T> l2) => ListUtility.IntersectList(l1, l2);

    public static List<T> SubtractList<T>(List<T> l1, IList<T> l2) => ListUtility.SubtractList(l1, l2);

    public static bool IsAllElementsSame<T>(IList<T> list) where T : IComparable<T> => ListUtility.IsAllElementsSame(list);

    public static bool IsAllElementsSatisfied<T>(IList<T> list, Func<T, bool> pred) => list.All(pred);

    public static bool IsAnyElementSatisfied<T>(IList<T> list, Func<T, bool> pred) => list.Any(pred);

    public static void FillElements<T>(IList<T> list, T element) => ListUtility.FillElements(list, element);

    public static List<int> FindAllIndexes<T>(IList<T> list, T element) where T : IComparable<T> => ListUtility.FindAllIndexes(list, element);

    public static List<int> FindAllIndexes<T>(IList<T> list, Func<T, bool> pred) => ListUtility.FindAllIndexes(list, pred);

    public static int Find<T>(IList<T> list, Func<T, bool> pred) => ListUtility.Find(list, pred);

    public static T? FindFirstOrDefault<T>(IList<T> list, Func<T, bool> pred) => list.FirstOrDefault(pred);

    public static bool IsContainElement<T>(IList<T> list, T element) where T : notnull => ListUtility.IsContainElement(list, element);

    public static bool IsContainAllElements<T>(IList<T> superList, IList<T> subList) => ListUtility.IsContainAllElements(superList, subList);

    public static int GetElementCount<T>(IList<T> list, T element) where T : IComparable<T> => ListUtility.GetElementCount(list, element);

    public static int GetElementCount<T>(IList<T> list, Func<T, bool> pred) => ListUtility.GetElementCount(list, pred);

    public static int CountElements<T>(IList<T> list, Func<T, bool> pred) => ListUtility.CountElements(list, pred);

    public static bool IsEqualLists<T>(IList<T> l1, IList<T> l2) where T : IComparable<T> => ListUtility.IsEqualLists(l1, l2);

    /// <summary>Does nothing for null.</summary>
    public static void ForEach<T>(ICollection<T>? source, Action<T> handler)
    {
        if (source is not null)
            ListUtility.ForEachCustom(source, handler);
    }

    public static List<T?> CreateList<T>(int count) => [.. new T?[count]];

    public static List<T> CreateList<T>(IList<T> list, int count) => SubList(list, 0, count);

    /// <summary>False for an empty list.</summary>
    public static bool IsAllElementsSame<T>(IList<T> list, T element) where T : IComparable<T> =>
        list.Count > 0 && list.All(item => item.CompareTo(element) == 0);

    /// <summary>False for two empty lists.</summary>
    public static bool IsAllElementSame<T>(IList<T> list1, IList<T> list2) where T : notnull =>
        list1.Count == list2.Count && list1.Count > 0 && list1.Zip(list2).All(pair => pair.First.Equals(pair.Second));

    public static int FindFirstIndexs<T>(IList<T> list, T element) where T : IComparable<T> =>
        ListUtility.Find(list, item => element.CompareTo(item) == 0);

    public static bool IsContainAnyElements<T>(IList<T> superList, IList<T> subList) => subList.Any(superList.Contains);

    /// <summary>Where the first element that repeats stands; empty when none does.</summary>
    public static List<int> FindAnyRepeatedElementIndexes<T>(IList<T> list) where T : IComparable<T> =>
        list.Select(item => ListUtility.FindAllIndexes(list, item)).FirstOrDefault(indexes => indexes.Count > 1) ?? [];

    /// <summary>From start up to, but without, end.</summary>
    public static List<T> SubList<T>(IList<T> list, int start, int end)
    {
        var part = new List<T>(Math.Max(0, end - start));
        for (var i = start; i < end; i++)
            part.Add(list[i]);
        return part;
    }

    public static T First<T>(IList<T> list) => list[0];

    public static T Last<T>(IList<T> list) => list[^1];

    public static List<int> IndexList<T>(IList<T> list, Func<T, bool> pred) => ListUtility.FindAllIndexes(list, pred);

    public static bool Contains<T>(T[] array, T element) => Array.IndexOf(array, element) >= 0;

    public static void RemoveListNullElement<T>(List<T> list) => ListUtility.RemoveAllNull(list);
}
