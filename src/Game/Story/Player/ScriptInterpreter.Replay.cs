using System.Text;

// A reopened chapter is replayed without showing anything: to the saved count of lines or, when the script has changed, to the last tag.
// What the passed lines left on screen is then prepared at once.
public sealed partial class ScriptInterpreter
{
    /// <summary>A replay that looks for a tag gives up after so many lines and goes on from there.</summary>
    private const int MaxLinesToTag = 999;

    private readonly FastCompleteResourceCache resourceCache = new();
    private int replayedCount;

    /// <summary>As the reader left them. A replay sets values anew, for the conditions on its way, but adds nothing a second time.</summary>
    private Dictionary<string, AttributeData>? attributesLeft;

    /// <summary>The tags that the chapter knew then.</summary>
    private HashSet<string> tagsLeft = [];

    /// <summary>Likewise: a replay dresses the characters anew, so that each choice of looks begins with what they wore then.</summary>
    private Dictionary<string, CurClosetData>? looksLeft;

    /// <summary>The recorder knows this node as the end of the replay.</summary>
    private bool isFirstAfterReplay;

    private string storyText = "";
    private LineGroup? chapter;

    /// <summary>The last tag that this replay has passed. A jump, or a move by the server, passes others than the reader did.</summary>
    private string? passedTag;

    /// <summary>The letters don't cover the way to the reader's place.</summary>
    private bool lacksLetters;

    private bool isAtEnd;

    /// <summary>The way in which this chapter is replayed.</summary>
    private Action? fastCompleteAction;

    /// <summary>Where the replay must end; null when only the count decides.</summary>
    private Predicate<LineComponent>? isTarget;

    /// <summary>How many lines the reader had read when the chapter was opened.</summary>
    public int SavedExecuteLine { get; private set; }

    /// <summary>The last tag that the reader had passed then.</summary>
    public string? SavedTagID { get; private set; }

    /// <summary>The statements and blocks of this kind, in the order of the script.</summary>
    public IEnumerable<T> AllOf<T>() where T : LineComponent => chapter?.AllNodes.OfType<T>() ?? [];

    /// <summary>This replay ends with the value that the reader had: it adds nothing.</summary>
    public bool PutsBack(string attribute) => attributesLeft?.ContainsKey(attribute) == true;

    /// <summary>How much further the reader was: below 0 if blocks were still closing then. Null if a tag decides where the replay ends.</summary>
    public int? LinesToReplay => isTarget is null ? SavedExecuteLine - replayedCount : null;

    /// <summary>A question without a letter is new on this way: the replay answers it. Otherwise the reader had nothing to choose there.</summary>
    public bool MeetsNewQuestions => isTarget is not null || lacksLetters;

    private bool IsAtTarget => CurLineComp is { } line && isTarget?.Invoke(line) == true;

    private static StoryScriptRecorder Recorder => StoryScriptRecorder.Instance;

    /// <summary>Starts a chapter where its reader left it. Returns when a line waits for the reader.</summary>
    public void RunStory(string script)
    {
        storyText = script;
        (SavedExecuteLine, SavedTagID) = (Progress.CurChapterLine, Progress.CurChapterLastPositionTag);
        Open();
        (attributesLeft, tagsLeft, looksLeft) = (Progress.CopyChapterAttributes(), [.. Progress.GetCurOptions().Keys], Progress.TakeBackChapterLooks());
        var digest = DigestUtility.MD5(Encoding.UTF8.GetBytes(script));
        var isMoved = Progress.IsMoved;
        lacksLetters = isMoved || !Progress.IsLineOfLetters || Progress.GetCurOptions().Count == 0;
        SetCheckFinishFastCompleteAction(isMoved || IsCompleteByLine(digest));
        fastCompleteAction!();
        Progress.SetCurChapterContentMD5(digest!);
    }

    /// <summary>Line counts only hold for the script that they were counted in, and with the letters of the same moment.</summary>
    public bool IsCompleteByLine(string? digest) =>
        Progress.CurChapterLine == 0 || Progress.GetCurChapterContentMD5() is not { Length: > 0 } saved
        || (saved == digest && (Progress.IsLineOfLetters || string.IsNullOrEmpty(SavedTagID)));

    /// <summary>Chooses the way to the reader's place: by the count of lines or by the last tag.</summary>
    public void SetCheckFinishFastCompleteAction(bool isCompleteByLine) => fastCompleteAction = isCompleteByLine ? FastCompleteByLine : FastCompleteByTag;

    /// <summary>For silent replays, which go on by themselves.</summary>
    public void FeedLinesAndFastComplete(List<LineComponent> lines)
    {
        FeedLines(lines);
        if (CurLineComp is { } first && !IsAtTarget)
            FastComplete(first);
    }

    /// <summary>Reads on from there, without a replay of what stands before.</summary>
    /// <param name="lineNumber">Among the nodes that stand directly in the story, counted from 0.</param>
    public void JumpToLine(int lineNumber)
    {
        Open();
        if (CurLineComp is LineGroupStory story)
        {
            FeedLines(story.LineChildren);
            CurLinePointer = lineNumber;
        }
        StartExecute();
    }

    /// <summary>Replays the chapter up to this node, for developers.</summary>
    /// <param name="lineNumber">Among the nodes that stand directly in the story, counted from 0.</param>
    public void FastJumpToLine(int lineNumber) => Jump(() => ReplayTo(_ => levels.Count == 2 && levels[1].Position == lineNumber));

    /// <summary>Replays the chapter up to a node, for developers, whatever has to be chosen on the way.</summary>
    /// <param name="path">The blocks around the node, from the outermost on, with the routes to take in them; then the node itself.</param>
    public void FastCompleteByMD5(IReadOnlyList<LineComponent> path) => Jump(() =>
    {
        if (path is [.., LineGroupRoute { LineChildren: [var beginning, ..] }])
            path = [.. path, beginning];
        for (var i = 0; i < path.Count; i++)
        {
            var next = path[i];
            if (!ReplayTo(line => IsSame(line, next)))
                return false;
            if (i == path.Count - 1 || CurLineComp is not LineGroup group)
                continue;
            // A choice is passed with its route; the way on begins inside.
            LineComponent[] option = path[i + 1] is LineGroupRoute route ? [route] : [];
            i += option.Length;
            if (i == path.Count - 1)
                break;
            var inside = path[i + 1];
            isTarget = line => IsSame(line, inside);
            group.LeaveOnScreen(resourceCache);
            group.FastCompleteWithOption(option);
            if (!IsAtTarget)
                FastCompleteNextLine();
        }
        return true;
    });

    private void Open()
    {
        levels.Clear();
        optionCache.Clean();
        resourceCache.Reset();
        CacheLineManager = new CacheLineManager();
        previousLine = null;
        replayedCount = 0;
        isAtEnd = false;
        passedTag = null;
        // Compiled anew each time: blocks remember what the reader has had.
        chapter = ANTLRManager.GetParsedRoot(storyText);
        progress = new StoryProgress(chapter);
        FeedLines(chapter.LineChildren);
        Recorder.Clear();
        passed.Clear();
    }

    /// <summary>To the saved count of lines.</summary>
    public void FastCompleteByLine()
    {
        while (replayedCount < SavedExecuteLine && !HasReachedEnd() && CurLineComp is { } line)
        {
            FastComplete(line);
            FastCompleteNextLine();
        }
        if (replayedCount < SavedExecuteLine)
        {
            FastCompleteWhenLineIsNull();
            return;
        }
        // Who left while a block was closing finds it closed.
        if (replayedCount > SavedExecuteLine)
            Progress.SetCurChapterLine(replayedCount);
        OnFinishScriptFastComplete();
    }

    /// <summary>The count is damaged: the last tag is the better place to go on.</summary>
    public void FastCompleteWhenLineIsNull()
    {
        CrashlyticsHelper.LogException("[ScriptInterpreter] CurLineComp is null",
            $"{Director.StoryCode}_{Director.ChapterIndex}   Current Line is {SavedExecuteLine}, the chapter has {replayedCount}");
        Director.ClearOptionRecorder();
        Open();
        SetCheckFinishFastCompleteAction(isCompleteByLine: false);
        fastCompleteAction!();
    }

    /// <summary>To the last tag that the reader passed.</summary>
    public void FastCompleteByTag()
    {
        if (SavedTagID is not null && ReplayTo(line => line is LineTag tag && tag.Tag == SavedTagID, MaxLinesToTag))
        {
            Progress.SetCurChapterLine(replayedCount);
            OnFinishScriptFastComplete();
        }
        else
        {
            // The place is gone from the script. What was passed on the search for it was never read.
            Progress.TakeBackAdditions(attributesLeft!, tagsLeft);
            Director.RestartChapter();
        }
    }

    /// <returns>False when the chapter has no such node.</returns>
    private bool ReplayTo(Predicate<LineComponent> target, int maxLines = int.MaxValue)
    {
        isTarget = target;
        try
        {
            for (var lines = 0; !IsAtTarget; lines++)
            {
                if (HasReachedEnd() || CurLineComp is not { } line)
                    return false;
                if (lines == maxLines)
                {
                    CrashlyticsHelper.LogException("[ScriptInterpreter] FastCompleteByTag deadLoop break", $"{Director.StoryCode}_{Director.ChapterIndex}");
                    return true;
                }
                FastComplete(line);
                if (!IsAtTarget)
                    FastCompleteNextLine();
            }
            return true;
        }
        finally
        {
            isTarget = null;
        }
    }

    private void FastComplete(LineComponent line)
    {
        Recorder.AddFastOutput(line.Type, replayedCount);
        passed.Add(line);
        Try(line, () => line.LeaveOnScreen(resourceCache));
        passedTag = (line as LineTag)?.Tag ?? passedTag;
        Try(line, line.FastComplete);
    }

    /// <summary>Counts as live reading does: each line once, each block once when it is left.</summary>
    public void FastCompleteNextLine()
    {
        // An empty block has no line to count.
        if (CurLineList is { Count: > 0 })
            IncreaseLinePointer();
        while (CurLineList is { } lines && CurLinePointer >= lines.Count)
        {
            PopStack();
            if (CurLineComp is null or LineGroupStory)
            {
                isAtEnd = true;
                return;
            }
            var left = CurLineComp;
            Recorder.AddFastOutput(left.Type, replayedCount);
            (left as LineGroup)?.CloseOnScreen(resourceCache);
            if (left is not LineGroup group || group.FastPreExitGroup())
                IncreaseLinePointer();
        }
    }

    public void IncreaseLinePointer()
    {
        CurLinePointer++;
        replayedCount++;
    }

    /// <summary>The replay has come to the end of the chapter.</summary>
    public bool HasReachedEnd() => isAtEnd;

    /// <summary>Shows what the passed lines left on screen, and reads on.</summary>
    public void OnFinishScriptFastComplete()
    {
        if (attributesLeft is not null)
            Progress.PutBackChapterAttributes(attributesLeft);
        // The script may have changed since.
        if (looksLeft is not null)
            Progress.PutBackChapterLooks(looksLeft).ForEach(StoryDisplayManager.Instance.CharManager.DressAgain);
        (attributesLeft, looksLeft) = (null, null);
        if (passedTag is not null)
            Progress.SaveLastPositionTag(passedTag);
        Progress.NoteLetters();
        resourceCache.StartPrepareResource(CurLineComp, static (line, show) => Try(line, show));
        Recorder.AddFastFinishLine(CurLineComp, replayedCount);
        isFirstAfterReplay = true;
        Take(HasReachedEnd() ? EndStory : ExecuteLine);
    }

    private void Jump(Func<bool> replay)
    {
        IsCheatFastCompleting = true;
        (attributesLeft, looksLeft) = (null, null);
        bool isThere;
        try
        {
            Director.ResetChapter();
            Open();
            isThere = replay();
        }
        finally
        {
            IsCheatFastCompleting = false;
            Progress.OptionsSetDefault();
        }
        if (isThere)
        {
            Progress.SetCurChapterLine(replayedCount);
            OnFinishScriptFastComplete();
        }
        else
            Director.RestartChapter();
    }

    private static bool IsSame(LineComponent line, LineComponent other) =>
        line.TextLineCount == other.TextLineCount && line.Type == other.Type && line.Text == other.Text;
}
