using Quorvel;
using Quorvel.UserData;

/// <summary>
/// Runs one chapter. A stack holds the open lists of nodes, each with its position; the top one's is the current node. A node that ends
/// inside its own <see cref="LineComponent.Execute"/> is followed as soon as that call returns, so that any number of instant lines
/// runs in one frame and on a flat call stack. A chapter that the reader left is first replayed silently: the same nodes, counted the
/// same way, up to the saved count.
/// </summary>
public sealed partial class ScriptInterpreter
{
    private readonly List<Level> levels = [];
    private readonly List<LineComponent> passed = [];
    private Action? nextStep;
    private bool isStepping;
    private readonly OptionCache optionCache = new();
    private LineComponent? previousLine;
    private StoryProgress? progress;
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

    /// <summary>The way of this reading, replayed or not, up to the current node.</summary>
    public IReadOnlyList<LineComponent> Passed => passed;

    public CacheLineManager CacheLineManager { get; private set; } = new();

    /// <summary>A developer jumps to a line.</summary>
    public bool IsCheatFastCompleting { get; private set; }

    private static StoryDirector Director => StoryDirector.Instance;

    private static PlayerStoryDataManager Progress => Director.SDM;

    /// <summary>The current line is done.</summary>
    public void EndExecute() => Take(ExecuteNextLine);

    /// <summary>The dialogue line is done. Its box stays open for a further line of the same speaker.</summary>
    public void EndDialog(LineDialogue line)
    {
        if (CurLineComp != line)
            return;
        if (!CanShareBox(line))
            StoryDisplayManager.Instance.UIManager.CloseCurDialogue();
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

    /// <summary>Hands the picked option to the step that runs its route.</summary>
    public void CacheScriptData(int index) => optionCache.OptionIndex = index;

    /// <summary>-1 when none is waiting. Can be asked once.</summary>
    public int GetCacheOptionIndex()
    {
        var index = optionCache.OptionIndex;
        optionCache.Clean();
        return index;
    }

    /// <summary>For developers: where the reader stands among the nodes that stand directly in the story.</summary>
    public int GetCurrentIndexInJumpLineMenu() => levels.Count > 1 ? levels[1].Position : 0;

    /// <summary>For developers: writes the open list of nodes to the log.</summary>
    public void log()
    {
        LogUtil.Error($"_stackLineList count {levels.Count} =====");
        LogUtil.Error($"Peek count {CurLineList?.Count ?? 0} =====");
        LogUtil.Error($"Pointer {CurLinePointer} =====");
        foreach (var line in CurLineList ?? [])
            LogUtil.Error($"->>>> {line.TextLineCount} {line.Text}");
    }

    /// <summary>The story is left: whatever still ends leads nowhere.</summary>
    public void Close() => levels.Clear();

    private bool CanShareBox(LineDialogue line) =>
        LaterLineComp is LineDialogue next && next.IDName == line.IDName && next.EnterPosition == line.EnterPosition
        && (next.TalkingMode == line.TalkingMode || next.TalkingMode == CommandConstants.SHOUT);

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
        if (levels.Count > 1)
            progress?.CheckProgress(levels[1].Position);
        if (CurLineComp is { } line)
        {
            if (!isFirstAfterReplay)
                Record(line);
            isFirstAfterReplay = false;
            passed.Add(line);
            LineStarted?.Invoke(line);
            // Whoever lets the story turn its pages looks on.
            if (Director.IsAutoPlay)
                Input.KeepAwake();
            Run(line, () =>
            {
                line.OnEnter();
                line.Execute();
            });
        }
        else if (levels.Count > 1)
            ExitLineGroup(); // an empty block
        else
            Director.LeaveUnreadable();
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
                Record(group);
                Run(group, group.PreExitGroup);
                break;
            case LineOpenInsert insert:
                Record(insert);
                insert.EndExecute();
                break;
            case { } line:
                LogUtil.Error("Exit LineGroup error at line: " + line.Text);
                EndExecute();
                break;
            case null:
                EndStory();
                break;
        }
    }

    private void EndStory()
    {
        if (CurLineComp is LineGroup story)
            Run(story, story.PreExitGroup);
        else
            Director.EndChapter(); // A script without its "*Start" has no block that would do it.
    }

    private static void Record(LineComponent line) => StoryScriptRecorder.Instance.AddExecuteOutput(line.Type, Progress.CurChapterLine);

    private void Run(LineComponent line, Action run)
    {
        CrashlyticsUtility.SetGameLine(CurLinePointer, line);
        if (!Try(line, run) && CurLineComp == line && nextStep is null)
            EndExecute();
    }

    /// <summary>What fails costs the reader this line, not the story.</summary>
    private static bool Try(LineComponent line, Action run)
    {
        try
        {
            run();
            return true;
        }
        catch (Exception fault)
        {
            CrashlyticsUtility.LogHandledException($"[ScriptInterpreter] Line {line.TextLineCount} is passed over: {line}", fault);
            return false;
        }
    }

    private sealed class Level(List<LineComponent> lines)
    {
        public readonly List<LineComponent> Lines = lines;
        public int Position;
    }
}
