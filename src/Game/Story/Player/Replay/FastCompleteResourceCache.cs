/// <summary>How long something stays on screen unless a later line takes it away.</summary>
public enum Stay
{
    Always,

    /// <summary>The next place has nothing of it.</summary>
    WithPlace,

    /// <summary>As long as nothing clears the screen; a new place does that, too.</summary>
    UntilCleared,
}

/// <summary>What a block has of its own as long as it is read.</summary>
[Flags]
public enum OwnView
{
    None = 0,

    /// <summary>The block changes how everything shows, and says who comes on stage.</summary>
    Mode = 1,

    /// <summary>The cameras return to where they were before the block.</summary>
    Framing = 2,

    /// <summary>Whoever is in the block's picture stays, with the face that they made.</summary>
    People = 4,
}

/// <summary>
/// What a silent replay leaves on screen. Each node that it passes says itself what comes, stays and goes with it; when the replay ends, the
/// place shows, and then all that is still there, in the order of the script.
/// </summary>
public sealed class FastCompleteResourceCache
{
    private readonly List<Trace> traces = [];

    /// <summary>The blocks around the present node, with the shot to which their end leads back.</summary>
    private readonly List<(LineGroup Block, OwnView Own, ModelZoom Shot)> open = [];

    /// <summary>The block that decides how everything shows now; null in the room.</summary>
    private LineGroup? InnermostMode => open.FindLast(static entry => entry.Own.HasFlag(OwnView.Mode)).Block;

    private LineScene? place;

    /// <summary>How near the characters are seen.</summary>
    private ModelZoom shot = ModelZoom.Full;

    /// <summary>A closer shot waits for the next dialogue.</summary>
    private LineModelZoom? nextShot;

    /// <summary>The side that the cameras are turned to.</summary>
    private CameraMoveDirection side;

    /// <summary>The line that brought in whoever stands on stage. Speaking from the other side after that only turns them around.</summary>
    private LineDialogue? entrance;

    private string entranceBody = "";

    /// <summary>What they said last: they still face that way and make that face.</summary>
    private LineDialogue? said;

    /// <summary>Empty before the first.</summary>
    public string PlaceName => place?.SceneName ?? "";

    // What nodes say.

    public void Keep(LineComponent line, Stay stay = Stay.Always) => traces.Add(new Trace(line, stay));

    /// <summary>The line shows in the view of an open block of this class, and goes with that view.</summary>
    /// <returns>False when no such block is open: then there is nothing to show the line on.</returns>
    public bool KeepIn<T>(LineComponent line) where T : LineGroup
    {
        // What is said in a call within a chat doesn't show in the chat.
        var (block, own, _) = open.FindLast(static entry => entry.Block is T);
        if (block is null || (own.HasFlag(OwnView.Mode) && block != InnermostMode))
            return false;
        traces.Add(new Trace(line, Stay.Always, block));
        return true;
    }

    /// <summary>What earlier lines of this class left is gone.</summary>
    public void Forget<T>(Predicate<T>? which = null) where T : LineComponent =>
        traces.RemoveAll(trace => trace.Line is T line && (which is null || which(line)));

    /// <summary>A new place: whatever belonged to the one before goes, and all cameras stand as it wants them.</summary>
    public void Enter(LineScene scene)
    {
        Clear();
        traces.RemoveAll(static trace => trace.Stay == Stay.WithPlace);
        (place, nextShot, side) = (scene, null, CameraMoveDirection.Center);
        shot = scene.ZoomType == ModelZoomType.SceneOnly ? ModelZoom.Full : scene.ZoomSize;
        // A set shows all of its picture.
        if (Find<LineGroupTV>() is not null)
            RestCameras();
        for (var i = 0; i < open.Count; i++)
            open[i] = open[i] with { Shot = shot };
    }

    /// <summary>A broadcast has a place of its own, in which a closer shot may still be taken.</summary>
    public void EnterSet(LineScene scene)
    {
        var waiting = nextShot;
        Enter(scene);
        nextShot = waiting;
    }

    /// <summary>Nobody stands on stage any more, and messages are closed.</summary>
    public void Clear()
    {
        EmptyStage();
        CloseMessages();
    }

    public void EmptyStage() => entrance = null;

    /// <summary>Something else has the stage. A broadcast that goes on after it shows all of its picture.</summary>
    public void TakeStage()
    {
        EmptyStage();
        if (Find<LineGroupTV>() is not { } broadcast)
            return;
        traces.RemoveAll(trace => trace.View == broadcast && trace.Side is not null);
        shot = ModelZoom.Full;
    }

    /// <summary>The cameras look at the middle of the stage.</summary>
    public void TurnToMiddle() => side = CameraMoveDirection.Center;

    /// <summary>The place stays, with all of it in sight.</summary>
    public void RestCameras() => (place, shot) = (new LineScene { SceneName = PlaceName, Position = place?.Position ?? CommandConstants.LEFT }, ModelZoom.Full);

    /// <summary>The block shows something until it closes.</summary>
    public void Open(LineGroup block, OwnView own)
    {
        traces.Add(new Trace(block, Stay.Always, block));
        open.Add((block, own, shot));
    }

    /// <returns>What had been shown inside and is gone now.</returns>
    public List<LineComponent> Close(LineGroup block)
    {
        var index = open.FindLastIndex(entry => entry.Block == block);
        if (index < 0)
            return [];
        if (open[index].Own.HasFlag(OwnView.Framing))
            (shot, side) = (open[index].Shot, CameraMoveDirection.Center);
        var isMode = open[index].Own.HasFlag(OwnView.Mode);
        if (isMode)
            EmptyStage();
        open.RemoveAt(index);
        var inside = traces.FindAll(trace => trace.View == block);
        traces.RemoveAll(inside.Contains);
        // What follows a call within a chat is read in the room: the chat has gone with it.
        if (isMode)
            InnermostMode?.CloseOnScreen(this);
        return inside.ConvertAll(static trace => trace.Line);
    }

    /// <summary>The cameras move along the place.</summary>
    public void Move(LineCameraMove line)
    {
        EmptyStage();
        TurnToMiddle();
        KeepFraming(line);
    }

    public void Zoom(LineCameraZoom line)
    {
        EmptyStage();
        KeepFraming(line);
    }

    /// <summary>A wider shot is taken at once, a closer one with the next dialogue.</summary>
    public void Frame(LineModelZoom line)
    {
        if (CacheLineManager.GetZoomDirection(line.Size, shot) == CacheLineManager.ModelZoomDirection.Enlarge)
        {
            CloseMessages();
            Take(line);
        }
        else
            nextShot = line;
    }

    public void Say(LineDialogue line)
    {
        Speak(line);
        if (nextShot is { } closer && CacheLineManager.GetZoomDirection(closer.Size, shot) == CacheLineManager.ModelZoomDirection.Shrink)
            Take(closer);
        nextShot = null;
    }

    /// <summary>The question of a choice.</summary>
    public void Ask(LineDialogue prompt)
    {
        // Whoever asks during a video call stands before it.
        if (Find<LineGroupVideoCall>() is null)
            Speak(prompt);
        else
            TurnTo(prompt);
    }

    private void Speak(LineDialogue speaker)
    {
        if (open.FindLast(static entry => entry.Own.HasFlag(OwnView.People)).Block is { } picture)
        {
            Forget<LineDialogue>(earlier => earlier.IDName == speaker.IDName);
            if (!speaker.IsCenterDialogue)
                traces.Add(new Trace(speaker, Stay.Always, picture));
        }
        if (InnermostMode is LineGroupPresentation mode && !mode.BringsOnStage(speaker))
        {
            EmptyStage();
            return;
        }
        TurnTo(speaker);
        if (speaker.IsCenterDialogue)
            entrance = null;
        else if (entrance is null || BodyOf(speaker) != entranceBody)
            (entrance, entranceBody) = (speaker, BodyOf(speaker));
        said = speaker;
    }

    private void TurnTo(LineDialogue speaker)
    {
        if (speaker.DisplayMode != DialogueDisplayMode.Invisible)
            side = (CameraMoveDirection)speaker.EnterPosition;
    }

    // What the replay does.

    /// <summary>Shows what is left, and forgets it.</summary>
    /// <param name="next">With it the reader goes on.</param>
    /// <param name="run">Runs each step for its line.</param>
    public void StartPrepareResource(LineComponent? next, Action<LineComponent, Action> run)
    {
        var display = StoryDisplayManager.Instance;
        if (place is not null)
            run(place, place.PrepareResource);
        foreach (var trace in traces.ToArray())
        {
            if (trace.Side is { } turnedTo)
                run(trace.Line, () => display.InstantTurn(turnedTo));
            run(trace.Line, trace.Line.PrepareResource);
        }
        if (next is not null)
            run(next, () => display.InstantTurn(side));
        if (nextShot is { } closer)
            run(closer, () => display.InstantModelZoom(closer));
        if (entrance is { } first && said is { } last && BodyOf(first) == entranceBody && IsStillSeen(next))
        {
            run(first, first.PrepareResource);
            if (last != first)
                run(last, last.PrepareResource);
        }
        Reset();
    }

    public void Reset()
    {
        traces.Clear();
        open.Clear();
        (place, shot, nextShot, side, entrance) = (null, ModelZoom.Full, null, CameraMoveDirection.Center, null);
    }

    /// <summary>Whoever entered last stands there when the reader goes on, unless the next line sends them away or brings its own speaker in.</summary>
    private bool IsStillSeen(LineComponent? next)
    {
        if ((next as LineDialogue ?? (next as LineGroupChoice)?.PromptLine) is { } speaker)
            return BodyOf(speaker) == entranceBody && speaker.EnterPosition != entrance!.EnterPosition;
        var standing = entrance;
        next?.LeaveOnScreen(this);
        return next is not null && entrance == standing;
    }

    private static string BodyOf(LineDialogue speaker) =>
        StoryDisplayManager.Instance.CharManager.CharacterStorage.TryGetAppearanceNameByIDName(speaker.IDName);

    private T? Find<T>() where T : LineGroup => open.FindLast(static entry => entry.Block is T).Block as T;

    private void CloseMessages() => traces.RemoveAll(static trace => trace.Stay == Stay.UntilCleared);

    private void Take(LineModelZoom line)
    {
        nextShot = null;
        if (line.ZoomType != ModelZoomType.SceneOnly)
            shot = line.Size;
        KeepFraming(line);
    }

    private void KeepFraming(LineComponent line) =>
        traces.Add(new Trace(line, Stay.WithPlace, open.FindLast(static entry => entry.Own.HasFlag(OwnView.Framing)).Block, side));

    /// <param name="View">The block that it goes with.</param>
    /// <param name="Side">Where the cameras were turned to: the way there decides where they are.</param>
    private sealed record Trace(LineComponent Line, Stay Stay, LineGroup? View = null, CameraMoveDirection? Side = null);
}
