// Conditions of branches and options: "Courage >= 3 AND HasItem Key". AND binds weaker than OR; there are no brackets.
public static partial class ANTLRUtility
{
    /// <summary>An empty condition is met.</summary>
    /// <param name="place">Where it stands; unless said, in the line that runs.</param>
    public static bool HasMetCondition(string? rawPredicate, LineComponent? place = null)
    {
        if (string.IsNullOrWhiteSpace(rawPredicate))
            return true;
        var recorder = place is null ? StoryDirector.Instance.AttrRecorder : new AttributeRecorder(place);
        return TestsOf(rawPredicate).All(alternatives => alternatives.Any(recorder.HasMetCondition));
    }

    /// <summary>The single tests of a condition: one of each group must hold.</summary>
    internal static IEnumerable<IEnumerable<string>> TestsOf(string condition) =>
        SplitAtWord(condition, CommandConstants.AND).Select(static part => SplitAtWord(part, CommandConstants.OR));

    /// <summary>A paid option that costs nothing now.</summary>
    public static bool HasMetFreeCondition(LineOption option) => !string.IsNullOrEmpty(option.FreeWhen) && HasMetCondition(option.FreeWhen, option);

    public static bool HasMetHideCondition(LineOption option) => !string.IsNullOrEmpty(option.HideWhen) && HasMetCondition(option.HideWhen, option);

    public static bool HasMetLockCondition(LineOption option) => !string.IsNullOrEmpty(option.LockWhen) && HasMetCondition(option.LockWhen, option);

    /// <summary>Writes a condition with a blank between its words, which the text of the node lacks.</summary>
    public static string AddSpacesToPredicate(FabletGrammar.PredicateContext node)
    {
        var test = AddSpacesToBasePredicate(node.base_predicate());
        return node.logic_op() is { } logic ? $"{test} {logic.GetText()} {AddSpacesToPredicate(node.predicate())}" : test;
    }

    public static string AddSpacesToBasePredicate(FabletGrammar.Base_predicateContext node) =>
        string.Join(' ', node.children.Select(child => child.GetText()));

    // Whole words only: an attribute may be called BRAND.
    private static IEnumerable<string> SplitAtWord(string text, string word)
    {
        var words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        for (var start = 0; start <= words.Length;)
        {
            var end = Array.IndexOf(words, word, start);
            if (end < 0)
                end = words.Length;
            yield return string.Join(' ', words[start..end]);
            start = end + 1;
        }
    }
}
