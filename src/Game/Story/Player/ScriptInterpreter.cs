using Quorvel;
using Quorvel.UserData;

/// <summary>
/// Runs one compiled chapter. A stack holds the open lists of nodes, each with its position; the top one's is the current node. A node
/// that ends inside its own <see cref="LineComponent.Execute"/> is followed as soon as that call returns, so that any number of
/// instant lines runs in one frame and on a flat call stack.
/// </summary>
public sealed class ScriptInterpreter
{
    private readonly List<Level> levels = [];
    private readonly Queue<Action> steps = new();
    private readonly FastCompleteResourceCache resourceCache = new();
    private bool isRunning;
    private int cachedOptionIndex = -1;
    private LineComponent? previousLine;
    private RunStoryType runStoryType;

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

    public bool IsCheatFastCompleting { get; private set; }

    private static PlayerStoryDataManager Progress => StoryDirector.Instance.SDM;

    /// <summary>Starts a compiled chapter at its first line. Returns when a line waits for the reader.</summary>
    public void RunStory(LineGroup root)
    {
        FeedLines(root.LineChildren);
        StartExecute();
    }

    /// <summary>The current line is done.</summary>
    public void EndExecute() => Do(ExecuteNextLine);

    /// <summary>The dialogue line is done. Its box stays open for a further line of the same speaker.</summary>
    public void EndDialog(LineDialogue line) => Do(ExecuteNextLine);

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

    public void StartExecute() => Do(ExecuteLine);

    public void SetRunStoryType(RunStoryType runType) => runStoryType = runType;

    /// <summary>Keeps a silently replayed line, to show its end state when the replay ends.</summary>
    public void CacheResourceLine(LineComponent line) => resourceCache.Add(line);

    /// <summary>Hands the picked option to the step that runs its route.</summary>
    public void CacheScriptData(int index) => cachedOptionIndex = index;

    /// <summary>-1 when none is waiting. Can be asked once.</summary>
    public int GetCacheOptionIndex()
    {
        var index = cachedOptionIndex;
        cachedOptionIndex = -1;
        return index;
    }

    /// <summary>Takes steps one after another, also those that come up while one is being taken.</summary>
    private void Do(Action step)
    {
        steps.Enqueue(step);
        if (isRunning)
            return;
        isRunning = true;
        try
        {
            while (steps.TryDequeue(out var next))
                next();
        }
        finally
        {
            isRunning = false;
            steps.Clear();
        }
    }

    private void ExecuteLine()
    {
        previousLine?.OnExit();
        if (CurLineComp is not { } line)
        {
            // An empty block is over at once.
            if (levels.Count > 1)
                ExitLineGroup();
            return;
        }
        line.OnEnter();
        line.Execute();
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
                group.PreExitGroup();
                break;
            case LineOpenInsert insert:
                insert.EndExecute();
                break;
            case { } line:
                LogUtil.Error("Exit LineGroup error at line: " + line.Text);
                break;
        }
    }

    private sealed class Level(List<LineComponent> lines)
    {
        public readonly List<LineComponent> Lines = lines;
        public int Position;
    }
}

/// <summary>Lines that a silent replay has passed and whose end state the reader must find on screen.</summary>
public sealed class FastCompleteResourceCache
{
    private readonly List<LineComponent> lines = [];

    public void Add(LineComponent line) => lines.Add(line);

    public void StartPrepareResource()
    {
        foreach (var line in lines)
            line.PrepareResource();
        lines.Clear();
    }
}
