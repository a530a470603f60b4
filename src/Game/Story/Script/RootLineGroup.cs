/// <summary>The top of a compiled chapter. Takes its lines one by one and nests them into blocks.</summary>
public sealed class RootLineGroup : TracelessGroup
{
    private readonly Stack<LineGroup> openBlocks = new();

    public RootLineGroup() : base(null) => openBlocks.Push(this);

    public override LineType Type => LineType.RootLineGroup;

    /// <summary>What does not fit is reported and left out: the line, or the block that it closes.</summary>
    public void TryAddVisitorLine(Line line) => Try(line, () => AddVisitorLine(line));

    /// <exception cref="InvalidOperationException">The block that the line closes is not complete, and has been left out.</exception>
    public void AddVisitorLine(Line line)
    {
        if (ANTLRUtility.IsStart(line, out var start))
            openBlocks.Push(start.CreateLineGroup());
        else if (!ANTLRUtility.IsEnd(line, out _))
            openBlocks.Peek().AddComponent(line);
        else
            Close(line);
    }

    /// <summary>The chapter. Blocks that the script left open end here.</summary>
    public LineGroup GetRoot()
    {
        CloseForgottenBlocks(1);
        // What stands above the chapter isn't read.
        LineChildren.RemoveAll(static line => line.IsRemark);
        return this;
    }

    /// <summary>Any end closes the innermost block, of whatever kind. Only the chapter itself must not end by a slip.</summary>
    private void Close(Line end)
    {
        if (end is LineStartFinish)
            CloseForgottenBlocks(2);
        var block = openBlocks.Peek();
        if (block == this || (block is LineGroupStory && end is not LineStartFinish))
        {
            ScriptFaults.Report(end, $"Error at line : {end}", $"There is no block that \"{end}\" could end.");
            return;
        }
        if (!block.BeginsLike(end))
        {
            ScriptFaults.Warn(end, $"[Script] {end} closes {block.Beginning}",
                $"\"{end}\" ends the block \"{block.Beginning}\" of line {block.TextLineCount}. {EndOf(block.Beginning)} belongs above it.");
            // The writer, who must mend this first, shall not read that the blocks around it have no end, either.
            if (ScriptFaults.AreCollected && openBlocks.Any(outer => outer.BeginsLike(end)))
                while (!openBlocks.Peek().BeginsLike(end))
                    Try(openBlocks.Peek(), Organize);
        }
        Organize();
    }

    /// <param name="depth">How many blocks stay open, the whole included.</param>
    private void CloseForgottenBlocks(int depth)
    {
        // A remark without an end has taken all other ends with it.
        var isInRemark = openBlocks.Peek() is LineGroupMultiComments;
        while (openBlocks.Count > depth)
        {
            var block = openBlocks.Peek();
            if (isInRemark && block is not LineGroupMultiComments)
            {
                Try(block, Organize);
                continue;
            }
            const string title = "[Script] ANTLR4 Script parsing error", reason = "[Script] There is probably an unclosed Start..End block.";
            ScriptFaults.Report(block, $"{title}: {reason}", $"The block \"{block.Beginning}\" has no end: {EndOf(block.Beginning)} is missing.");
            CrashlyticsHelper.LogException(title, reason);
            Try(block, Organize);
        }
    }

    /// <summary>For the writer, by the first word of the block.</summary>
    private static string EndOf(string beginning) => beginning.Split(' ')[0] switch
    {
        "*" + CommandConstants.START => $"\"*{CommandConstants.FINISH}\"",
        "*" + CommandConstants.IF => $"\"*{CommandConstants.ENDIF}\"",
        "/*" => "\"*/\", alone on a line,",
        ['*', 'S', 't', 'a', 'r', 't', .. var what] => $"\"*End{what}\"",
        ['*', 'A', 'd', 'd', .. var what] => $"\"*Remove{what}\"",
        _ => "its last line",
    };

    /// <summary>Takes the innermost block off the stack and gives it its place.</summary>
    private void Organize()
    {
        var block = openBlocks.Pop();
        block.OrganizeGroup();
        openBlocks.Peek().AddComponent(block);
    }

    /// <param name="end">For the log: where the innermost block ends.</param>
    private void Try(LineComponent end, Action close)
    {
        var block = openBlocks.Peek();
        try
        {
            close();
        }
        catch (Exception fault)
        {
            ScriptFaults.Report(block, $"Error at line : {end}: {fault.Message}", fault.Message);
        }
    }
}
