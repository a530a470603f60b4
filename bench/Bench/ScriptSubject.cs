using Fablet.Engine;
using Fablet.Grammar;

namespace Fablet.Bench;

/// <summary>What it takes to make a chapter's lines and blocks of what the parser has read.</summary>
public sealed class ScriptSubject : ISubject
{
    private const int Rounds = 100;

    public string Name => "script";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        // The runtime compiles hot loops anew in the background, and does so twice.
        for (var i = 0; i < 4; i++)
        {
            Measure(Rounds);
            Thread.Sleep(300);
        }
        var (parse, compile) = Measure(Rounds);
        yield return new($"compiling {GrammarSubject.ChapterLines} lines, to parsing in {parse:0.0} ms", compile / parse, 1, "times");
    }

    /// <summary>By turns, so that both have the machine to themselves or neither.</summary>
    private static (double Parse, double Compile) Measure(int rounds)
    {
        var (parse, compile) = (double.MaxValue, double.MaxValue);
        var script = GrammarSubject.Chapter;
        var keyIDs = new StatementKeyIDs(ref script);
        for (var i = 0; i < rounds; i++)
        {
            FabletGrammar.DocumentContext document = null!;
            parse = Math.Min(parse, Figure.Time(() => document = GrammarSubject.Parse(script)));
            // By itself, not as the difference to both together: the longer a round, the seldomer nothing else comes in between.
            compile = Math.Min(compile, Figure.Time(() =>
            {
                var visitor = new ANTLRVisitor();
                visitor.Visit(document, keyIDs);
                visitor.RootLineGroupTree.GetRoot();
            }));
        }
        return (parse, compile);
    }
}
