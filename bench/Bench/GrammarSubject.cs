/*
 * Times the parsing of a generated chapter: the first time, again once the parser is warm, and at
 * ten times the length. Lines repeats the templates in Scene to any length, and Parse runs lexer
 * and parser over the text and throws on syntax errors. The order in Measure matters, because
 * ANTLR keeps what it has learnt about the grammar between parsers, and the first figure is meant
 * to include that learning.
 */
using Antlr4.Runtime;

namespace Fablet.Bench;

/// <summary>A chapter is parsed on the main thread when its reader opens it.</summary>
public sealed class GrammarSubject : ISubject
{
    internal const int ChapterLines = 3000;

    private static readonly string[] Scene =
    [
        "// A visitor at the door", "*Scene (Time 1.5|Position Left) room_{0}", "*PlayMusic rain_{0} 2",
        "Narrator: Rain taps on the window of the small flat.", "Anna Lee {{Position Right}} (smile): Did you hear that?",
        "#Tag_{0}", "*ChangeAppearance MC (Hair h{0}b|Title A new look)", "*AddAttribute Courage {0} (ShowValue) #brave_{0}",
        "*StartChoice (Loop A,B|Time 10)", "MC: What do I do?", "#Choice_{0}", "A. Open the door.", "B. Stay silent.",
        "A", "*If (Courage >= 3 AND HasItem key_{0})", "#If_{0}", "Anna Lee: It has your name on it!", "*Endif", "B",
        "*CameraZoom 1.5 0.3 (0.5, 1)", "MC |Think: Nobody there.", "*EndChoice", "*AddChat Anna Lee (Type group|Name The girls)",
        "Anna: Are you awake?", "*RemoveChat", "",
    ];

    public string Name => "grammar";

    /// <summary>
    /// Its initialiser reads Scene, so it has to stay below that field: static initialisers run in
    /// the order of the text.
    /// </summary>
    internal static string Chapter { get; } = Lines(ChapterLines);

    public IEnumerable<Figure> Measure()
    {
        var longest = Lines(10 * ChapterLines);
        yield return new($"first chapter, {ChapterLines} lines", Figure.Time(() => Parse(Chapter)), 300);
        var later = Figure.Time(() => Parse(Chapter), rounds: 15);
        yield return new($"later chapter, {ChapterLines} lines", later, 100);
        // Ten times the lines may take up to twelve times as long, which shows whether the time
        // grows about evenly with length.
        yield return new("ten times as many lines", Figure.Time(() => Parse(longest), rounds: 5) / later, 12, "times");
    }

    private static string Lines(int count) => string.Join("\n", Enumerable.Range(0, count).Select(i => string.Format(Scene[i % Scene.Length], i / Scene.Length)));

    internal static FabletGrammar.DocumentContext Parse(string chapter)
    {
        var parser = new FabletGrammar(new BufferedTokenStream(new FabletGrammarL(CharStreams.fromString(chapter))))
        {
            ErrorHandler = new StoryErrorStrategy(),
        };
        var document = parser.document();
        // Recovering from errors takes another path through the parser, so a chapter with faults
        // would give a figure for something else.
        if (parser.NumberOfSyntaxErrors > 0)
            throw new InvalidOperationException("The chapter to measure has faults of its own.");
        return document;
    }
}
