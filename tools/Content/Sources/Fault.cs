using System.Collections.Concurrent;

namespace Fablet.Content;

/// <summary>All that is wrong with the sources, one line each: "content/UI/X.xml:12: what". Any thread may add.</summary>
internal sealed class Faults
{
    private readonly ConcurrentQueue<string> lines = new(), doubts = new();

    public bool IsEmpty => lines.IsEmpty;

    public void Add(SourceFile file, int line, string what) => lines.Enqueue($"{file.Shown}:{line}: {what}");

    /// <summary>With the column, too.</summary>
    public void Add(SourceFile script, ScriptFault fault) => (fault.IsDoubt ? doubts : lines).Enqueue($"{script.Shown}:{fault}");

    /// <summary>What may be meant so. It is told, and stops nothing.</summary>
    public void AddDoubt(SourceFile file, int line, string doubt) => doubts.Enqueue($"{file.Shown}:{line}: {doubt}");

    /// <summary>Behind a name that leads nowhere: what it was probably meant to be.</summary>
    public static string Meant(string written, IEnumerable<string> names) => Spelling.Closest(written, names) is { } name ? $" Did you mean {name}?" : "";

    /// <summary>Lines that begin with file and line already.</summary>
    public void AddRange(IEnumerable<string> faults)
    {
        foreach (var fault in faults)
            lines.Enqueue(fault);
    }

    /// <summary>In the order of files and lines.</summary>
    public IEnumerable<string> Sorted() => InOrder(lines);

    public IEnumerable<string> Doubts() => InOrder(doubts);

    private static IEnumerable<string> InOrder(IEnumerable<string> lines) => lines.Distinct().OrderBy(static line => line.Split(':')[0], StringComparer.Ordinal)
        .ThenBy(static line => line.Split(':') is [_, var number, ..] && int.TryParse(number, out var value) ? value : 0);
}
