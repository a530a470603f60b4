using System.Text.RegularExpressions;

namespace Fablet.Content;

/// <summary>What the chapters remember of their readers, by name: courage, a key, a pet.</summary>
internal sealed partial class ReaderValues
{
    /// <summary>All that sets a value or adds to it.</summary>
    private readonly ILookup<string, Statement> changes;

    public ReaderValues(IEnumerable<SourceFile> chapters)
    {
        var statements = chapters.SelectMany(static chapter => chapter.Chapter.Statements).ToList();
        changes = statements.Where(static statement => SetBy(statement) is not null).ToLookup(static statement => SetBy(statement)!.Text);
        var set = changes.Where(static value => value.Any(static change => change.Command is not ("*AddAttribute" or "*SubAttribute")));
        Settled = set.Select(static value => value.Key).Concat(statements.SelectMany(AskedBy)).ToHashSet();
        Named = statements.Select(AskedName).OfType<Word>().Select(static person => person.Text).ToHashSet();
    }

    /// <summary>All that some chapter sets or adds to.</summary>
    public IEnumerable<string> Known => changes.Select(static value => value.Key);

    /// <summary>All that some chapter sets or asks for.</summary>
    public IReadOnlySet<string> Settled { get; }

    /// <summary>Whoever gets a name from the reader, also those who are never seen.</summary>
    public IReadOnlySet<string> Named { get; }

    /// <summary>What a statement sets or adds to.</summary>
    public static Word? SetBy(Statement statement) =>
        statement.Command is "*GainItem" or "*StartLookChoice" ? statement.Words.FirstOrDefault() : statement.Part("attrname");

    /// <summary>What its texts show: the name in "${Courage}".</summary>
    public static IEnumerable<Word> ShownBy(Statement statement) =>
        from text in statement.Texts from value in Shown().Matches(text.Text) select text.Piece(value.Groups[1]);

    /// <summary>What its texts and conditions ask for.</summary>
    public static IEnumerable<string> AskedBy(Statement statement) => ShownBy(statement)
        .Concat(statement.Questions.Where(static question => question.About is "" or "HasItem").Select(static question => question.Name)).Select(static value => value.Text);

    /// <summary>Whose name the reader says here: "*NameInput (Anna) Alex".</summary>
    public static Word? AskedName(Statement statement) => statement.Command switch
    {
        "*NameInput" => statement.Parameters.FirstOrDefault()?[0],
        "*StartNameInput" => statement.Words.FirstOrDefault(),
        _ => null,
    };

    public bool Has(string name) => changes.Contains(name);

    /// <summary>Whether it has the name of what was picked, such as a pet's.</summary>
    public bool IsChosen(string name) => changes[name].Any(static change => change.Command == "*StartLookChoice");

    /// <summary>The words that it can be; none for a number. Of values that were compared, the name of one is the result.</summary>
    public string[] WordsOf(string name) => [.. changes[name].SelectMany(static change => change.Words)
        .Where(static word => word.Part is "attr_value" or "attr_array" && char.IsLetter(word.Text[0])).Select(static word => word.Text).Distinct().Order(StringComparer.Ordinal)];

    [GeneratedRegex(@"\$\{([^}]*)\}")]
    private static partial Regex Shown();
}
