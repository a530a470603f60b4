/// <summary>Decides single tests such as "Courage >= 3" or "HasItem Key".</summary>
/// <param name="place">Where they stand; unless said, in the line that runs.</param>
public sealed class AttributeRecorder(LineComponent? place = null)
{
    private static readonly Dictionary<string, Func<string, IConditionPredicate>> FirstWords = new()
    {
        [CommandConstants.HAS_ITEM] = test => new ConditionPredicateItem(test),
        [CommandConstants.IS_WEARING] = test => new ConditionPredicateWearing(test),
        [CommandConstants.HAS_INVENTORY] = test => new ConditionPredicateInventoryActive(test),
        [CommandConstants.HAS_IDEABOARD] = test => new ConditionPredicateIdeaBoardActive(test),
        [CommandConstants.INVENTORY_COUNT] = test => new ConditionPredicateInventoryCount(test),
        [CommandConstants.IDEABOARD_COUNT] = test => new ConditionPredicateIdeaBoardCount(test),
        [CommandConstants.GENDER] = test => new ConditionPredicateGender(test),
        [CommandConstants.RACE] = test => new ConditionPredicateRace(test),
    };

    public bool HasMetCondition(string condition) => DeterminePredicate(condition).IsConditionMet();

    public IConditionPredicate DeterminePredicate(string condition)
    {
        condition = condition.Trim();
        // "InventoryCount>=2" is written as often as "InventoryCount >= 2".
        var first = condition.Split(' ', '<', '>', '=')[0];
        // "HasItem" alone asks for nothing.
        if (FirstWords.TryGetValue(first, out var create) && (condition != first || first is CommandConstants.INVENTORY_COUNT or CommandConstants.IDEABOARD_COUNT))
            return create(condition);
        if (condition.StartsWith(CommandConstants.GENDER, StringComparison.Ordinal) && condition.Contains(PredicateSymbol.EqualTo.Value))
            return new ConditionPredicateGender(condition);
        if (PredicateSymbol.In(condition) is { } symbol)
            return new ConditionPredicateValueComparison(condition, symbol);
        ScriptFaults.ReportHere("Invalid Condition " + condition,
            $"\"{condition}\" is no condition, so it is never met. One reads \"Courage >= 3\" or \"HasItem key\".", place);
        return new ConditionPredicateDefault();
    }
}
