using System.Text;
using Quorvel;
using Quorvel.UserData;

/// <summary>
/// Runs one chapter. A stack holds the open lists of nodes, each with its position; the top one's is the current node. A node that ends
/// inside its own <see cref="LineComponent.Execute"/> is followed as soon as that call returns, so that any number of instant lines
/// runs in one frame and on a flat call stack. A chapter that the reader left is first replayed silently: the same nodes, counted the
/// same way, up to the saved count.
/// </summary>
public sealed class ScriptInterpreter
{
    /// <summary>A replay that looks for a tag gives up after so many lines and goes on from there.</summary>
    private const int MaxLinesToTag = 999;

    private readonly List<Level> levels = [];
    private readonly FastCompleteResourceCache resourceCache = new();
    private Action? nextStep;
    private bool isStepping;
    private int replayedCount;
    private int cachedOptionIndex = -1;
    private bool isReplayedByLine;
    private string storyText = "";
    private LineComponent? previousLine;
    private RunStoryType runStoryType;

    /// <summary>Each node that is about to run in front of the reader.</summary>
    public event Action<LineComponent>? LineStarted;

    /// <summary>Whether executed lines count for the saved position.</summary>
    public enum RunStoryType { Normal, NoRecord }

    public List<LineComponent>? CurLineList => levels.Count > 0 ? levels[^1].Lines : null;

    public int CurLinePointer
    {
        get => levels.Count > 0 ? levels[^1].Position : 0;
        set
        {
            if (levels.Count > 0)
                levels[^1].Position = value;
        }
    }

    /// <summary>Null past the end of a list.</summary>
    public LineComponent? CurLineComp => CurLineList is { } lines && CurLinePointer < lines.Count ? lines[CurLinePointer] : null;

    /// <summary>The one after the current line, as last seen: at the end of a list it keeps what it was.</summary>
    public LineComponent? LaterLineComp { get; private set; }

    public CacheLineManager CacheLineManager { get; } = new();

    /// <summary>A developer jumps to a line.</summary>
    public bool IsCheatFastCompleting { get; private set; }

    private static StoryDirector Director => StoryDirector.Instance;

    private static PlayerStoryDataManager Progress => Director.SDM;

    /// <summary>Starts a chapter where its reader left it. Returns when a line waits for the reader.</summary>
    public void RunStory(string script)
    {
        storyText = script;
        Open(ANTLRManager.GetParsedRoot(script));
        var digest = DigestUtility.MD5(Encoding.UTF8.GetBytes(script));
        isReplayedByLine = IsCompleteByLine(digest);
        if (isReplayedByLine)
            FastCompleteByLine();
        else
            FastCompleteByTag();
        Progress.SetCurChapterContentMD5(digest);
    }

    /// <summary>Line counts only hold for the script that they were counted in.</summary>
    public bool IsCompleteByLine(string digest) =>
        Progress.CurChapterLine == 0 || Progress.GetCurChapterContentMD5() is not { Length: > 0 } saved || saved == digest;

    /// <summary>The current line is done.</summary>
    public void EndExecute() => Take(ExecuteNextLine);

    /// <summary>The dialogue line is done. Its box stays open for a further line of the same speaker.</summary>
    public void EndDialog(LineDialogue line)
    {
        if (CurLineComp == line)
            Take(ExecuteNextLine);
    }

    /// <summary>Whether these nodes are being run, here or around the current line.</summary>
    public bool IsOpen(List<LineComponent> lines) => levels.Exists(level => level.Lines == lines);

    /// <summary>Opens a list of nodes without running any.</summary>
    public void FeedLines(List<LineComponent> lines) => levels.Add(new Level(lines));

    public void FeedLinesAndExecute(List<LineComponent> lines)
    {
        FeedLines(lines);
        StartExecute();
    }

    /// <summary>For silent replays, which go on by themselves.</summary>
    public void FeedLinesAndFastComplete(List<LineComponent> lines)
    {
        FeedLines(lines);
        CurLineComp?.FastComplete();
    }

    public void PopStack()
    {
        if (levels.Count > 0)
            levels.RemoveAt(levels.Count - 1);
    }

    /// <summary>Leaves all blocks but the story itself.</summary>
    public void PopNormalGroup()
    {
        while (levels.Count > 2)
            PopStack();
    }

    public void PopRootGroup() => PopStack();

    public void StopExecute() => CurLineComp?.StopExecute();

    public void StartExecute() => Take(ExecuteLine);

    public void SetRunStoryType(RunStoryType runType) => runStoryType = runType;

    /// <summary>Keeps a silently replayed line, to show its end state when the replay ends.</summary>
    public void CacheResourceLine(LineComponent line) => resourceCache.Cache(line);

    /// <summary>Hands the picked option to the step that runs its route.</summary>
    public void CacheScriptData(int index) => cachedOptionIndex = index;

    /// <summary>-1 when none is waiting. Can be asked once.</summary>
    public int GetCacheOptionIndex()
    {
        var index = cachedOptionIndex;
        cachedOptionIndex = -1;
        return index;
    }

    /// <param name="lineNumber">Among the nodes that stand directly in the story, counted from 0.</param>
    public void JumpToLine(int lineNumber)
    {
        if (ANTLRManager.GetRootLineGroupStory() is not { } story)
            return;
        levels.Clear();
        FeedLines([story]);
        FeedLines([.. story.LineChildren]);
        CurLinePointer = lineNumber;
        StartExecute();
    }

    /// <summary>The story is left: whatever still ends leads nowhere.</summary>
    public void Close() => levels.Clear();

    private void Open(LineGroup root)
    {
        levels.Clear();
        resourceCache.Clear();
        replayedCount = 0;
        FeedLines(root.LineChildren);
    }

    /// <summary>Takes a step now, or right after the one that asks for it. Each step leads to one other: a second one is a fault.</summary>
    private void Take(Action step)
    {
        if (nextStep is not null)
        {
            LogUtil.Error($"[ScriptInterpreter] This line ended twice: {CurLineComp}");
            return;
        }
        nextStep = step;
        if (isStepping)
            return;
        isStepping = true;
        try
        {
            while (nextStep is { } next)
            {
                nextStep = null;
                next();
            }
        }
        finally
        {
            isStepping = false;
            nextStep = null;
        }
    }

    private void ExecuteLine()
    {
        previousLine?.OnExit();
        if (CurLineComp is { } line)
        {
            LineStarted?.Invoke(line);
            Run(line, () =>
            {
                line.OnEnter();
                line.Execute();
            });
        }
        else if (levels.Count > 1)
            ExitLineGroup(); // an empty block
        else
            FastCompleteWhenLineIsNull();
    }

    private void ExecuteNextLine()
    {
        if (CurLineList is not { } lines)
            return;
        previousLine = CurLineComp;
        CurLinePointer++;
        if (CurLinePointer + 1 < lines.Count)
            LaterLineComp = lines[CurLinePointer + 1];
        if (runStoryType != RunStoryType.NoRecord)
            Progress.IncrExecuteLineCount();

        if (CurLinePointer < lines.Count)
            ExecuteLine();
        else
            ExitLineGroup();
    }

    private void ExitLineGroup()
    {
        PopStack();
        switch (CurLineComp)
        {
            case LineGroup group:
                Run(group, group.PreExitGroup);
                break;
            case LineOpenInsert insert:
                insert.EndExecute();
                break;
            case { } line:
                LogUtil.Error("Exit LineGroup error at line: " + line.Text);
                EndExecute();
                break;
            case null:
                // A script without its "*Start" has no block that would end the chapter.
                Director.EndChapter();
                break;
        }
    }

    /// <summary>What fails costs the reader this line, not the story.</summary>
    private void Run(LineComponent line, Action run)
    {
        try
        {
            run();
        }
        catch (Exception fault)
        {
            LogUtil.Error($"[ScriptInterpreter] Line {line.TextLineCount} is passed over: {line} ({fault})");
            CrashlyticsHelper.LogException(fault);
            if (CurLineComp == line && nextStep is null)
                EndExecute();
        }
    }

    // Silent replay

    private void FastCompleteByLine()
    {
        var savedCount = Progress.CurChapterLine;
        while (replayedCount < savedCount && CurLineComp is { } line)
        {
            line.FastComplete();
            FastCompleteNextLine();
        }
        // Who left while a block was closing finds it closed.
        if (replayedCount > savedCount)
            Progress.SetCurChapterLine(replayedCount);
        OnFinishScriptFastComplete();
    }

    private void FastCompleteByTag()
    {
        var savedTag = Progress.CurChapterLastPositionTag;
        for (var lines = 0; CurLineComp is not LineTag { Tag: { } tag } || tag != savedTag; lines++)
        {
            if (CurLineComp is not { } line)
            {
                // The place is gone from the script.
                Director.RestartChapter();
                return;
            }
            if (lines == MaxLinesToTag)
            {
                CrashlyticsHelper.LogException("[ScriptInterpreter] FastCompleteByTag deadLoop break", $"{Director.StoryCode}_{Director.ChapterIndex}");
                break;
            }
            line.FastComplete();
            FastCompleteNextLine();
        }
        Progress.SetCurChapterLine(replayedCount);
        OnFinishScriptFastComplete();
    }

    /// <summary>Counts as live reading does: each line once, each block once when it is left.</summary>
    private void FastCompleteNextLine()
    {
        // An empty block has no line to count.
        if (CurLineList is { Count: > 0 })
            Pass();
        while (CurLineList is { } lines && CurLinePointer >= lines.Count)
        {
            PopStack();
            if (CurLineComp is null)
                return;
            if (CurLineComp is not LineGroup group || group.FastPreExitGroup())
                Pass();
        }

        void Pass()
        {
            CurLinePointer++;
            replayedCount++;
        }
    }

    private void OnFinishScriptFastComplete()
    {
        resourceCache.StartPrepareResource();
        StartExecute();
    }

    /// <summary>The saved count lies behind the end of the script: its last tag is the better place to go on.</summary>
    private void FastCompleteWhenLineIsNull()
    {
        CrashlyticsHelper.LogException("[ScriptInterpreter] CurLineComp is null",
            $"{Director.StoryCode}_{Director.ChapterIndex}   Current Line is {Progress.CurChapterLine}, Last Line is {previousLine?.Text ?? "null"}");
        if (!isReplayedByLine)
            return;
        isReplayedByLine = false;
        Director.ClearOptionRecorder();
        Open(ANTLRManager.GetParsedRoot(storyText));
        FastCompleteByTag();
    }

    private sealed class Level(List<LineComponent> lines)
    {
        public readonly List<LineComponent> Lines = lines;
        public int Position;
    }
}
