using Antlr4.Runtime;
using Fablet.Grammar;
using Quorvel;

/// <summary>Compiles chapter scripts, one at a time. Main thread only.</summary>
public static class ANTLRManager
{
    private static ANTLRVisitor visitor = new();

    /// <summary>Every statement, in the order of the script, before it takes its place in the chapter.</summary>
    public static event Action<Line>? OnLineParsedEvent;

    /// <summary>Faults are reported with their line and cost only the statement that has them.</summary>
    public static LineGroup GetParsedRoot(string script)
    {
        Reset();
        var keyIDs = new StatementKeyIDs(ref script);
        var parser = new FabletGrammar(new BufferedTokenStream(new FabletGrammarL(CharStreams.fromString(script))))
        {
            ErrorHandler = new StoryErrorStrategy(),
        };
        parser.RemoveErrorListeners();
        parser.AddErrorListener(new OrvaneErrorListener(script));
        visitor.Visit(parser.document(), keyIDs);
        return visitor.RootLineGroupTree.GetRoot();
    }

    public static void Reset()
    {
        visitor = new ANTLRVisitor();
        StoryDirector.Instance.ClearInsertGroup();
    }

    /// <summary>The story block of the chapter compiled last; null when a script does not begin with one.</summary>
    public static LineGroupStory? GetRootLineGroupStory()
    {
        var first = visitor.RootLineGroupTree.LineChildren.FirstOrDefault();
        if (first is not LineGroupStory)
            LogUtil.Error("Error with RootLineGroupTree, first children is : " + first);
        return first as LineGroupStory;
    }

    internal static void RaiseOnLineParsedEvent(Line line) => OnLineParsedEvent?.Invoke(line);
}
