using System.Globalization;

/// <summary>Knows the conditions on the way to each line of a compiled chapter, and what a reader must bring to meet them all.</summary>
internal sealed class ChapterWays
{
    /// <summary>Whoever needs more can't be refuted, and counts as possible.</summary>
    private const int MaxSteps = 10_000;

    private readonly Dictionary<int, Way> ways = [];
    private readonly Dictionary<string, Changes> changes = [];
    private readonly HashSet<string> openedPieces = [];
    private readonly bool isFirstChapter;

    public ChapterWays(LineComponent chapter, bool isFirstChapter)
    {
        this.isFirstChapter = isFirstChapter;
        NoteChanges(chapter);
        Enter(chapter, new Way([], IsSure: true));
    }

    public IEnumerable<int> Lines => ways.Keys;

    /// <summary>Null when no reader can meet all conditions on the way to the line.</summary>
    public Dictionary<string, StoryFact>? Solve(int line)
    {
        var steps = 0;
        var known = new Dictionary<string, List<Literal>>();
        var solution = new Dictionary<string, StoryFact>();
        List<List<List<Literal>>> demands = [.. ways[line].Demands.SelectMany(AlternativesOf)];
        return Meet(0) ? solution : null;

        // One alternative of each demand must hold, all literals of an alternative together.
        bool Meet(int index)
        {
            if (index == demands.Count)
            {
                foreach (var literals in known.Values.Where(static literals => literals.Count > 0))
                    solution.TryAdd(literals[0].Subject, FindFact(literals)!.Value);
                return true;
            }
            foreach (var alternative in demands[index])
            {
                if (++steps > MaxSteps)
                    return true;
                foreach (var literal in alternative)
                    (known.TryGetValue(literal.Key, out var literals) ? literals : known[literal.Key] = []).Add(literal);
                if (alternative.TrueForAll(literal => FindFact(known[literal.Key]) is not null) && Meet(index + 1))
                    return true;
                foreach (var literal in alternative)
                    known[literal.Key].RemoveAt(known[literal.Key].Count - 1);
            }
            return false;
        }
    }

    /// <summary>Some condition asks for looks, things or genders, which only the game itself can tell.</summary>
    public bool AsksForMoreThanAttributes => ways.Values.Distinct().SelectMany(static way => way.Demands).SelectMany(AlternativesOf)
        .SelectMany(static demand => demand).SelectMany(static alternative => alternative).Any(static literal => !literal.IsAttribute);

    /// <summary>Nothing but choices lies on the way, so whoever tries them all gets there.</summary>
    public bool IsOpen(int line) => ways[line] is { Demands.Count: 0, IsSure: true };

    private void Enter(LineComponent node, Way way)
    {
        switch (node)
        {
            case { IsRemark: true }: break;
            case LineGroupIf group:
                for (var i = 0; i < group.Routes.Count; i++)
                    Enter(group.Routes[i], way.And(group, [.. group.LineIfs.Take(i + 1).Select((branch, index) => (branch.Condition, index == i))]));
                break;
            case LineGroupCondition group:
                // The first route is also for those who meet no condition, unless the last option has none.
                var isForOthers = !group.Conditions.Exists(static option => string.IsNullOrWhiteSpace(option.Condition));
                foreach (var route in group.Routes)
                {
                    var refused = group.Conditions.TakeWhile(option => option != route.Option).Select(static option => (option.Condition, false));
                    Enter(route, route == group.Routes[0] && isForOthers ? way with { IsSure = false }
                        : way.And(group, [.. refused, (route.Option!.Condition, true)]));
                }
                break;
            case LIneGroupInsertOption piece:
                foreach (var child in piece.LineChildren)
                    Enter(child, way with { IsSure = !openedPieces.Contains(piece.ChoiceName) });
                break;
            case LineGroupRoute { Option: { } option } route:
                var tests = new[] { option.HideWhen, option.LockWhen }.Where(static test => !string.IsNullOrEmpty(test));
                (string?, bool)[] refusals = [.. tests.Select(static test => (test, false))];
                foreach (var child in route.LineChildrenLogic)
                    Enter(child, refusals.Length == 0 ? way : way.And(route, refusals));
                break;
            case LineGroup group:
                foreach (var child in group.LineChildrenLogic)
                    Enter(child, way);
                break;
            default:
                ways.TryAdd(node.TextLineCount, way);
                break;
        }
    }

    private void NoteChanges(LineComponent node)
    {
        switch (node)
        {
            case LineGroup group: group.LineChildren.ForEach(NoteChanges); break;
            case LineOpenInsert insert: openedPieces.Add(insert.ChoiceName); break;
            case LineItem item: ChangesOf(item.ItemName).Add(1); break;
            case LineFoldAttributes fold: ChangesOf(fold.AttributeName).Set(null); break;
            case LineAttribute { IsAddAttribute: false, IsSubAttribute: false } line: ChangesOf(line.AttributeName).Set(NumberIn(line.AttributeValue)); break;
            case LineAttribute line: ChangesOf(line.AttributeName).Add((line.IsSubAttribute ? -1 : 1) * (NumberIn(line.AttributeValue) ?? 0)); break;
        }
    }

    private Changes ChangesOf(string attribute) => changes.TryGetValue(attribute, out var known) ? known : changes[attribute] = new Changes();

    private static long? NumberIn(string text) => long.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>All groups of tests hold in a condition that is met; in one that isn't, all tests of one group fail.</summary>
    private IEnumerable<List<List<Literal>>> AlternativesOf(Demand demand)
    {
        if (string.IsNullOrWhiteSpace(demand.Condition))
            return demand.IsMet ? [] : [[]];
        var groups = ANTLRUtility.TestsOf(demand.Condition).Select(group => group.Select(test => Read(test, demand)).ToList());
        return demand.IsMet ? groups.Select(static group => group.ConvertAll(static literal => new List<Literal> { literal })) : [[.. groups]];
    }

    private Literal Read(string test, Demand demand)
    {
        var symbol = PredicateSymbol.In(test);
        var sides = symbol is null ? [] : test.Split(symbol.Value, StringSplitOptions.TrimEntries);
        var first = test.Split(' ', '<', '>', '=')[0];
        var (subject, isAttribute) = first switch
        {
            CommandConstants.HAS_ITEM => (test.LastWord(), true),
            CommandConstants.INVENTORY_COUNT or CommandConstants.IDEABOARD_COUNT => (CommandConstants.INVENTORY_COUNT, false),
            CommandConstants.RACE when sides.Length > 0 => (sides[0], false),
            _ when first.StartsWith(CommandConstants.GENDER) && sides.Length > 0 =>
                ($"{CommandConstants.GENDER} {sides[0][CommandConstants.GENDER.Length..].Trim()}", false),
            _ when sides.Length > 0 => (sides[0], true),
            _ => (test, false),
        };
        // What the chapter changes may be something else at each block.
        var isConstant = isAttribute && !changes.ContainsKey(subject);
        var compared = sides.Length == 0 ? null : sides[^1];
        return new Literal(subject, isConstant ? subject : $"{subject} at {demand.Block.TextLineCount}:{demand.Block.TextColumn}", isAttribute, demand.IsMet,
            compared, compared is null ? null : NumberIn(compared), symbol);
    }

    /// <summary>A fact that makes all of these true; null when there is none.</summary>
    private StoryFact? FindFact(List<Literal> literals)
    {
        var candidates = new List<StoryFact> { default, new(IsThere: true, 1, "") };
        foreach (var literal in literals)
            if (literal.Number is { } number)
                candidates.AddRange([new(true, number, ""), new(true, number + 1, ""), new(true, number - 1, "")]);
            else if (literal.Compared is { } text)
                candidates.Add(new StoryFact(true, 0, text));
        foreach (var candidate in candidates)
            if ((!literals[0].IsAttribute || CanBe(literals[0].Subject, candidate)) && literals.TrueForAll(literal => literal.Holds(candidate)))
                return candidate;
        return null;
    }

    /// <summary>In the first chapter everything comes from the chapter itself.</summary>
    private bool CanBe(string attribute, StoryFact fact) =>
        !isFirstChapter || !fact.IsThere || (changes.TryGetValue(attribute, out var known) && known.Allow(fact));

    private sealed record Demand(string? Condition, bool IsMet, LineComponent Block);

    /// <param name="IsSure">False inside pieces that are read where others call them.</param>
    private sealed record Way(IReadOnlyList<Demand> Demands, bool IsSure)
    {
        public Way And(LineComponent block, (string? Condition, bool IsMet)[] tests) =>
            this with { Demands = [.. Demands, .. tests.Select(test => new Demand(test.Condition, test.IsMet, block))] };
    }

    /// <param name="Key">Literals with the same key are about the same moment.</param>
    private sealed record Literal(string Subject, string Key, bool IsAttribute, bool IsMet, string? Compared, long? Number, PredicateSymbol? Symbol)
    {
        public bool Holds(StoryFact fact) => IsMet == IsTrue(fact);

        private bool IsTrue(StoryFact fact)
        {
            if (Number is { } number)
                return Symbol!.Holds(fact.Number, number);
            return Compared is null ? fact.IsThere : fact.Text == Compared;
        }
    }

    /// <summary>What a chapter can make of an attribute that nobody has brought.</summary>
    private sealed class Changes
    {
        private long lowest, highest, added, subtracted;
        private bool isAnything;

        public void Add(long value) => (added, subtracted) = (added + Math.Max(value, 0), subtracted + Math.Min(value, 0));

        public void Set(long? value)
        {
            isAnything |= value is null;
            (lowest, highest) = (Math.Min(lowest, value ?? 0), Math.Max(highest, value ?? 0));
        }

        public bool Allow(StoryFact fact) => isAnything || (fact.Text == "" && fact.Number >= lowest + subtracted && fact.Number <= highest + added);
    }
}

/// <summary>What the story knows by some name: an attribute, an item, who wears or is what.</summary>
internal readonly record struct StoryFact(bool IsThere, long Number, string? Text);
