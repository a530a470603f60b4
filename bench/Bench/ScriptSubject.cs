using Fablet.Engine;

namespace Fablet.Bench;

/// <summary>What it takes to make a chapter's lines and blocks of what the parser has read.</summary>
public sealed class ScriptSubject : ISubject
{
    private const int Rounds = 15;

    public string Name => "script";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        ANTLRManager.GetParsedRoot(GrammarSubject.Chapter);
        GrammarSubject.Parse(GrammarSubject.Chapter);

        var parsing = Figure.Time(() => GrammarSubject.Parse(GrammarSubject.Chapter), Rounds);
        var whole = Figure.Time(() => ANTLRManager.GetParsedRoot(GrammarSubject.Chapter), Rounds);
        yield return new($"compiling {GrammarSubject.ChapterLines} lines, to parsing in {parsing:0.0} ms", (whole - parsing) / parsing, 1, "times");
    }
}
