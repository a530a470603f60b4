/// <summary>Rolls with a generator of the caller's choice.</summary>
public static class RandomUtility
{
    /// <summary>From start up to, but without, end; start when there is nothing between. Always takes one draw.</summary>
    public static int RollInt(IRandomGenerator generator, int start, int end)
    {
        var drawn = generator.NextInt();
        return end <= start ? start : start + drawn % (end - start);
    }

    public static int RollInt(IRandomGenerator generator, int end) => RollInt(generator, 0, end);

    public static int RollBinary(IRandomGenerator generator) => RollInt(generator, 0, 2);

    /// <summary>Draws without putting back; the list itself stays as it is.</summary>
    public static List<T> RollList<T>(IRandomGenerator generator, IList<T> list, int maxCount)
    {
        var rest = new List<T>(list);
        var drawn = new List<T>();
        for (var left = Math.Min(rest.Count, maxCount); left > 0; left--)
        {
            var index = RollInt(generator, rest.Count);
            drawn.Add(rest[index]);
            rest.RemoveAt(index);
        }
        return drawn;
    }

    public static List<T> ShuffleList<T>(IRandomGenerator generator, IList<T> list) => RollList(generator, list, list.Count);

    public static T RollSingleElement<T>(IRandomGenerator generator, IList<T> list) => list[RollInt(generator, list.Count)];

    public static int RollSingleElementIndex<T>(IRandomGenerator generator, IList<T> list) => RollInt(generator, list.Count);

    public static List<int> RollIntList(IRandomGenerator generator, int start, int end, int count) =>
        RollList(generator, ListUtility.CreateIntList(start, end), count);

    public static List<int> RollIntList(IRandomGenerator generator, int end, int count) => RollIntList(generator, 0, end, count);

    /// <summary>The running sums of the weights.</summary>
    public static List<float> InitProbList(IList<float> ratioList)
    {
        var sum = 0f;
        return ListUtility.MapList(ratioList, ratio => sum += ratio);
    }

    /// <summary>The first sum above the number; -1 when none is.</summary>
    public static int FetchIndex(float num, IList<float> probsList) => ListUtility.Find(probsList, prob => num < prob);

    /// <summary>Rolls by weight until an allowed index comes up: one of them must have a weight within 0 to 1.</summary>
    public static int RollSingleIntByRatios(IRandomGenerator generator, IList<int> list, IList<float> ratioList)
    {
        var sums = InitProbList(ratioList);
        int index;
        do
            index = FetchIndex(generator.NextFloat(), sums);
        while (!list.Contains(index));
        return index;
    }

    /// <summary>An index by weight; -1 when the weights add up to nothing.</summary>
    public static int RangeRandom(IList<int> weights)
    {
        var total = weights.Sum();
        if (total <= 0)
            return -1;
        var left = Random.Shared.Next(total);
        return ListUtility.Find(weights, weight => (left -= weight) < 0);
    }
}

/// <summary>A table of running sums, from which an index is rolled by weight.</summary>
public sealed class RollHelper(IList<float> ratios)
{
    private readonly List<float> sums = RandomUtility.InitProbList(ratios);

    public RollHelper(float ratio) : this([ratio]) { }

    public int FetchIndex(float num) => RandomUtility.FetchIndex(num, sums);

    /// <summary>-1 can come while the table adds up to less than 1.</summary>
    public int RollIndex(IRandomGenerator generator) => FetchIndex(generator.NextFloat());

    public void NormalizeProbs()
    {
        var factor = 1 / sums[^1];
        for (var i = 0; i < sums.Count; i++)
            sums[i] *= factor;
    }

    public float GetTotalProb() => sums[^1];
}
