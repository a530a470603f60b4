using Antlr4.Runtime;
using Fablet.Grammar;
using Quorvel;

/// <summary>
/// What is wrong in a script that can be played all the same. The log gets it while somebody reads; the content build collects it in
/// words for the writer.
/// </summary>
public static class ScriptFaults
{
    // What writers read of several kinds of blocks
    internal const string NeedsTag = "This block needs a tag, under which the reader's way is saved. Write one below this line, as in \"#Choice_S001_door\".";
    internal const string SecondTag = "This block has a tag already. The last one holds.";
    internal const string SecondQuestion = "This block has a question already. The last one holds.";

    private static List<ScriptFault>? collected;

    /// <summary>The chapter is read for its writer.</summary>
    internal static bool AreCollected => collected is not null;

    /// <summary>Everything reported meanwhile, in that order.</summary>
    public static List<ScriptFault> Collect(Action read)
    {
        var faults = collected = [];
        try
        {
            read();
        }
        finally
        {
            collected = null;
        }
        return faults;
    }

    /// <param name="log">For the log, which adds the line.</param>
    /// <param name="advice">For the writer.</param>
    public static void Report(LineComponent at, string log, string advice) => Report(At(at, advice), log);

    /// <summary>For a part of a statement.</summary>
    public static void Report(IToken at, string log, string advice) =>
        Report(new ScriptFault(at.Line, at.Column + 1, advice), log);

    /// <summary>For what shows only while the chapter is read.</summary>
    /// <param name="part">What of the running line is meant, if not its beginning.</param>
    public static void ReportHere(string log, string advice, LineComponent? part = null) =>
        Report((part ?? StoryDirector.Instance.ScriptInterpreter.CurLineComp) is { } line ? At(line, advice) : new ScriptFault(1, 1, advice), log);

    /// <summary>For what costs the reader nothing.</summary>
    public static void Warn(LineComponent at, string log, string advice) => Report(At(at, advice), log, isHarmless: true);

    private static void Report(ScriptFault fault, string log, bool isHarmless = false)
    {
        if (collected is not null)
            collected.Add(fault);
        else if (isHarmless)
            LogUtil.Warning($"{log} (line {fault.Line})");
        else
            LogUtil.Error($"{log} (line {fault.Line})");
    }

    private static ScriptFault At(LineComponent line, string advice) => new(line.TextLineCount, line.TextColumn, advice);
}
