using Quorvel;

/// <summary>The top of a compiled chapter. Takes its lines one by one and nests them into blocks.</summary>
public sealed class RootLineGroup : LineGroup
{
    private readonly Stack<LineGroup> openBlocks = new();

    public RootLineGroup() : base(null) => openBlocks.Push(this);

    public override LineType Type => LineType.RootLineGroup;

    /// <summary>A line that does not fit is reported and left out; if it closes a block, so is the block.</summary>
    public void TryAddVisitorLine(Line line)
    {
        try
        {
            AddVisitorLine(line);
        }
        catch (Exception fault)
        {
            LogUtil.Error($"Error at line : {line} (line {line.TextLineCount}: {fault.Message})");
        }
    }

    /// <summary>The chapter. Blocks that the script left open end here.</summary>
    public LineGroup GetRoot()
    {
        while (openBlocks.Count > 1)
        {
            var block = openBlocks.Peek();
            const string title = "[Script] ANTLR4 Script parsing error", reason = "[Script] There is probably an unclosed Start..End block.";
            LogUtil.Error($"{title}: {reason} {block} begins at line {block.TextLineCount}.");
            CrashlyticsHelper.LogException(title, reason);
            try
            {
                CloseBlock(null);
            }
            catch (Exception fault)
            {
                LogUtil.Error($"Error at line : {block} (line {block.TextLineCount}: {fault.Message})");
            }
        }
        return this;
    }

    private void AddVisitorLine(Line line)
    {
        if (ANTLRUtility.IsStart(line, out var start))
            openBlocks.Push(start.CreateLineGroup());
        else if (ANTLRUtility.IsEnd(line, out _))
            CloseBlock(line);
        else
            openBlocks.Peek().AddComponent(line);
    }

    /// <param name="end">Closes the innermost block, of whatever kind. Only the chapter itself must not end by a slip.</param>
    private void CloseBlock(Line? end)
    {
        var block = openBlocks.Peek();
        if (block == this || (block is LineGroupStory && end is not (null or LineStartFinish)))
            throw new InvalidOperationException("no block is open here");
        openBlocks.Pop();
        block.OrganizeGroup();
        openBlocks.Peek().AddComponent(block);
    }
}
