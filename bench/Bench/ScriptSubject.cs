using Fablet.Engine;

namespace Fablet.Bench;

/// <summary>What it takes to make a chapter's lines and blocks of what the parser has read.</summary>
public sealed class ScriptSubject : ISubject
{
    private const int Rounds = 50;

    public string Name => "script";

    public IEnumerable<Figure> Measure()
    {
        using var host = new HeadlessHost();
        Measure(Rounds);
        // The runtime compiles hot loops anew in the background.
        Thread.Sleep(300);
        var (parse, compile) = Measure(Rounds);
        yield return new($"compiling {GrammarSubject.ChapterLines} lines, to parsing in {parse:0.0} ms", compile / parse, 1, "times");
    }

    /// <summary>By turns, so that both have the machine to themselves or neither.</summary>
    private static (double Parse, double Compile) Measure(int rounds)
    {
        var (parse, whole) = (double.MaxValue, double.MaxValue);
        for (var i = 0; i < rounds; i++)
        {
            parse = Math.Min(parse, Figure.Time(() => GrammarSubject.Parse(GrammarSubject.Chapter)));
            whole = Math.Min(whole, Figure.Time(() => ANTLRManager.GetParsedRoot(GrammarSubject.Chapter)));
        }
        return (parse, whole - parse);
    }
}
