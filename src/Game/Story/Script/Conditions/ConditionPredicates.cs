using System.Globalization;
using Quorvel;

/// <summary>One test of a condition.</summary>
public interface IConditionPredicate
{
    bool IsConditionMet();
}

/// <summary>"HasItem Key".</summary>
public sealed class ConditionPredicateItem(string test) : IConditionPredicate
{
    public bool IsConditionMet() => StoryDirector.Instance.SDM.StoryHasAttribute(test.LastWord());
}

/// <summary>"IsWearing coat_red".</summary>
public sealed class ConditionPredicateWearing(string test) : IConditionPredicate
{
    public bool IsConditionMet() => StoryDisplayManager.Instance.IsCharacterWearing(test.LastWord());
}

/// <summary>"HasInventory Key".</summary>
public class ConditionPredicateInventoryActive(string test) : IConditionPredicate
{
    public bool IsConditionMet() => StoryDirector.Instance.SDM.IsActiveStoryItem(test.LastWord());
}

/// <summary>"HasIdeaBoard photo". Both kinds of items are kept together.</summary>
public sealed class ConditionPredicateIdeaBoardActive(string test) : ConditionPredicateInventoryActive(test);

/// <summary>"InventoryCount >= 2".</summary>
public class ConditionPredicateInventoryCount(string test) : IConditionPredicate
{
    public bool IsConditionMet()
    {
        if (PredicateSymbol.In(test) is not { } symbol)
        {
            ScriptFaults.ReportHere($"condition '{test}' does not contain comparison symbol",
                $"\"{test}\" compares with nothing. Write it as \"{test} >= 2\".");
            return false;
        }
        _ = int.TryParse(test.Split(symbol.Value)[^1], CultureInfo.InvariantCulture, out var count);
        return symbol.Holds(StoryDirector.Instance.SDM.GetActiveStoryItemCount(), count);
    }
}

/// <summary>"IdeaBoardCount >= 2".</summary>
public sealed class ConditionPredicateIdeaBoardCount(string test) : ConditionPredicateInventoryCount(test);

/// <summary>"Gender Leo == M".</summary>
public sealed class ConditionPredicateGender(string test) : IConditionPredicate
{
    public bool IsConditionMet()
    {
        var (character, gender) = test.Sides(CommandConstants.GENDER);
        return StoryDirector.Instance.SDM.GetGenderChoice(character) == gender;
    }
}

/// <summary>"Race Leo == W".</summary>
public sealed class ConditionPredicateRace(string test) : IConditionPredicate
{
    public bool IsConditionMet()
    {
        var (character, race) = test.Sides(CommandConstants.RACE);
        return StoryDirector.Instance.SDM.GetCharRace(character) == race;
    }
}

/// <summary>"Courage >= 3". Texts are only ever compared for being the same.</summary>
public sealed class ConditionPredicateValueComparison(string test, PredicateSymbol symbol) : IConditionPredicate
{
    public bool IsConditionMet()
    {
        var sides = test.Split(symbol.Value, StringSplitOptions.TrimEntries);
        if (sides.Length != 2)
            ScriptFaults.ReportHere("[Script] Invalid Condition for Comparison: " + test, $"\"{test}\" compares more than two things.");
        return long.TryParse(sides[1], CultureInfo.InvariantCulture, out var number)
            ? symbol.Holds(StoryUtility.GetLongAttribute(sides[0]), number)
            : StoryUtility.GetStringAttribute(sides[0]) == sides[1];
    }
}

/// <summary>For what cannot be understood.</summary>
public sealed class ConditionPredicateDefault : IConditionPredicate
{
    public bool IsConditionMet()
    {
        CustomDebugControl.LogError("Error in matching a condition predicate");
        return false;
    }
}

public sealed record PredicateSymbol(string Value, Func<long, long, bool> Holds)
{
    public static readonly PredicateSymbol GreaterThanOrEqualTo = new(">=", (saved, compared) => saved >= compared);

    public static readonly PredicateSymbol LessThanOrEqualTo = new("<=", (saved, compared) => saved <= compared);

    public static readonly PredicateSymbol EqualTo = new("==", (saved, compared) => saved == compared);

    public static readonly PredicateSymbol GreaterThan = new(">", (saved, compared) => saved > compared);

    public static readonly PredicateSymbol LessThan = new("<", (saved, compared) => saved < compared);

    // Longer ones first: ">=" also holds a ">".
    private static readonly PredicateSymbol[] All = [GreaterThanOrEqualTo, LessThanOrEqualTo, EqualTo, GreaterThan, LessThan];

    /// <summary>Null when the test compares nothing.</summary>
    public static PredicateSymbol? In(string test) => Array.Find(All, symbol => test.Contains(symbol.Value));
}

internal static class TestWords
{
    internal static string LastWord(this string test) => test.Split(' ')[^1];

    /// <summary>What stands on both sides of "==", without the keyword.</summary>
    internal static (string Left, string Right) Sides(this string test, string keyword)
    {
        var sides = test[keyword.Length..].Split(PredicateSymbol.EqualTo.Value, StringSplitOptions.TrimEntries);
        return (sides[0], sides[^1]);
    }
}
