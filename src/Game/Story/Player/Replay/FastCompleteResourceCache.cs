/// <summary>
/// What a silent replay leaves on screen. Lines that a later one undoes or replaces are dropped; the others show their end state when
/// the replay ends.
/// </summary>
public sealed class FastCompleteResourceCache
{
    private readonly List<LineComponent> lines = [];

    /// <summary>The side that the cameras are turned to.</summary>
    private CameraMoveDirection side;

    /// <summary>The same when a line moved them: the way there decides where they are.</summary>
    private readonly Dictionary<LineComponent, CameraMoveDirection> sides = [];

    /// <summary>How the one on stage came there. Who speaks from the other side after that only turns around.</summary>
    private LineDialogue? entrance;

    private string entranceBody = "";

    /// <summary>Every node that a replay passes.</summary>
    public void Pass(LineComponent line)
    {
        if (!LeavesSpeaker(line))
            entrance = null;
        if (ClosesMessages(line))
            lines.RemoveAll(static earlier => earlier is LinePopup or LineSearchText);
    }

    /// <summary>A block that a replay leaves. Whoever spoke while a look was shown or chosen goes with it.</summary>
    public void Leave(LineComponent block)
    {
        if (block is LineGroupShowAppearance or LineGroupLookChoice)
            entrance = null;
    }

    public void Cache(LineComponent line)
    {
        if (line is LineDialogue dialogue)
        {
            TurnTo(dialogue);
            foreach (var shot in lines.OfType<LineModelZoom>())
                shot.TakenFrom ??= side;
        }
        // A video call covers the stage as it is.
        else if (line is LineScene or LineCameraMove || (IsMode(line) && line is not LineGroupVideoCall))
            (side, entrance) = (CameraMoveDirection.Center, null);
        else if (line is LineCameraZoom or LineModelZoom)
            sides[line] = side;
        SetCacheType(line)?.Invoke();
    }

    /// <summary>What the line does to those that are kept; null when it leaves nothing itself.</summary>
    public Action? SetCacheType(LineComponent line) => line switch
    {
        _ when IsNoNeedToCache(line) => null,
        LineEffect effect => () => KeepEffect(effect),
        LinePopup popup => () => AddOrRemoveAll(popup, popup.IsAdd()),
        LineSearchText text => () => AddOrRemoveAll(text, text.IsAdd()),
        LineDestoryWriteLetter => () => RemoveAll(LineType.LetterDialogue),
        LineScene => () => KeepScene(line),
        // A zoom without a point of its own is nearer to the one that an earlier one went to.
        LineCameraZoom { Anchor.X: < 0 } or LineDialogue or LineFullLine or LineSendImage or LineAddComment or LineAddTweet or LineModelZoom => () => lines.Add(line),
        LineGroup group => () => OpenOrClose(group),
        _ => () => KeepLast(line),
    };

    /// <summary>Only a chat shows what was said before, and only letters and articles what was written.</summary>
    public bool IsNoNeedToCache(LineComponent line) => line switch
    {
        LineDialogue said => !IsContext(LineType.GroupChat) || StoryUIContextChat.IsBesideChat(said),
        LineFullLine => !IsContext(LineType.GroupLetter) && !IsContext(LineType.GroupArticle),
        _ => false,
    };

    /// <summary>Whether a block of this type is open.</summary>
    public bool IsContext(LineType type) => lines.Exists(line => line.Type == type);

    /// <summary>Somebody spoke on stage, in a line or in the question of a choice.</summary>
    public void TurnTo(LineDialogue speaker)
    {
        if (IsContext(LineType.GroupTV) || IsContext(LineType.GroupVideoCall))
        {
            // The people in these pictures stay, with the face that they made.
            lines.RemoveAll(line => line is LineDialogue earlier && earlier.IDName == speaker.IDName);
            if (!speaker.IsCenterDialogue)
                lines.Add(speaker);
        }
        else if (!lines.Exists(IsMode))
        {
            if (speaker.DisplayMode != DialogueDisplayMode.Invisible)
                side = (CameraMoveDirection)speaker.EnterPosition;
            if (speaker.IsCenterDialogue)
                entrance = null;
            else if (entrance is null || BodyOf(speaker) != entranceBody)
                (entrance, entranceBody) = (speaker, BodyOf(speaker));
        }
    }

    /// <summary>Shows what is left, in the order of the script, and forgets it.</summary>
    /// <param name="next">With it the reader goes on.</param>
    /// <param name="run">Runs each step for its line.</param>
    public void StartPrepareResource(LineComponent? next, Action<LineComponent, Action> run)
    {
        foreach (var line in lines.ToArray())
        {
            if (sides.TryGetValue(line, out var turnedTo))
                run(line, () => StoryDisplayManager.Instance.InstantTurn(turnedTo));
            run(line, line.PrepareResource);
        }
        if (lines.Count > 0)
            run(lines[^1], () => StoryDisplayManager.Instance.InstantTurn(side));
        if (entrance is not null && BodyOf(entrance) == entranceBody && IsStillSeen(next))
            run(entrance, entrance.PrepareResource);
        Clear();
    }

    public void Clear()
    {
        lines.Clear();
        sides.Clear();
        (side, entrance) = (CameraMoveDirection.Center, null);
    }

    /// <summary>Whoever entered last stands there when the reader goes on: beside a message, or to turn around. Nobody knows yet who speaks first in some blocks.</summary>
    private bool IsStillSeen(LineComponent? next) => next switch
    {
        LineSearchText or LineGroupIf or LineGroupCondition or LineGroupAutoPlay or LineOpenInsert => true,
        LineDialogue speaker => TurnsAround(speaker),
        LineGroupChoice { PromptLine: { } prompt } => TurnsAround(prompt),
        _ => false,
    };

    private bool TurnsAround(LineDialogue next) => BodyOf(next) == entranceBody && next.EnterPosition != entrance!.EnterPosition;

    private static string BodyOf(LineDialogue speaker) =>
        StoryDisplayManager.Instance.CharManager.CharacterStorage.TryGetAppearanceNameByIDName(speaker.IDName);

    /// <summary>The block changes how everything is shown.</summary>
    private static bool IsMode(LineComponent line) => line is LineGroupPresentation and not (LineGroupAutoPlay or LineGroupAnim);

    /// <summary>Everything else sends whoever is on stage away.</summary>
    private static bool LeavesSpeaker(LineComponent line) => line is LineDialogue or LineGroupChoice { IsAskedOnStage: true } or LineGroupChoiceOptions
        or LineGroupMultiRoute or LineGroupRoute or LineChoiceLetter or LineGroupIf or LineGroupCondition or LineGroupAutoPlay or LineOpenInsert or LineTag
        or LineAttribute or LineFoldAttributes or LineItem or StoryItemLine or LineAudio or LineDelay or LinePopup or LineSearchText or LineModelZoom
        or LineChangeBody or LineChangeAppearance or LineChangeDefaultEmotion or LineSingleComment or LineDestoryWriteLetter
        || (line is LineEffect && !IsAddedToScene(line));

    /// <summary>With a new picture all widgets go.</summary>
    private static bool ClosesMessages(LineComponent line) => line is LineScene or LineGroupTV or LineChangeTVScene or LinePlayCG or LineGroupShowAppearance
        || IsAddedToScene(line);

    private static bool IsAddedToScene(LineComponent line) => line is LineEffect { CharacterName: "" } effect && effect.IsAdd();

    /// <summary>However often it was added, it is there once.</summary>
    private void KeepEffect(LineEffect effect)
    {
        lines.RemoveAll(earlier => earlier is LineEffect same && same.FixedEffectName == effect.FixedEffectName);
        if (effect.IsAdd())
            lines.Add(effect);
    }

    /// <summary>A first scene keeps the zoom that was set for it.</summary>
    private void KeepScene(LineComponent scene)
    {
        var known = lines.FindLastIndex(static line => line is LineScene);
        if (known >= 0)
            RemoveAll(LineType.CameraZoom, LineType.ChangeSceneAnim);
        // A video call shows the room in which it began, whatever stands behind it by now.
        if (known > lines.FindIndex(static line => line is LineGroupVideoCall))
            lines.RemoveAt(known);
        lines.Add(scene);
    }

    private void KeepLast(LineComponent line)
    {
        RemoveFirst(line.Type);
        lines.Add(line);
    }

    /// <summary>One removal ends all that came up before it.</summary>
    private void AddOrRemoveAll<T>(T line, bool isAdded) where T : LineComponent
    {
        if (isAdded)
            lines.Add(line);
        else
            lines.RemoveAll(static earlier => earlier is T);
    }

    /// <summary>
    /// A block comes twice: when it is entered and when it is left. With it goes what only its own view showed; scenes, shots and effects
    /// outlive it.
    /// </summary>
    private void OpenOrClose(LineGroup group)
    {
        var start = lines.FindIndex(line => line.Type == group.Type);
        if (start < 0)
        {
            lines.Add(group);
            return;
        }
        lines.RemoveAt(start);
        switch (group)
        {
            case LineGroupAutoPlay:
                // Whatever was said meanwhile was said in the view around it.
                break;
            case LineGroupChat chat:
                RemoveRangeAndKeepSome(lines, start, lines.Count, line => WriteLetterManager.Instance.AddCacheChat(chat.ChatID, line));
                break;
            case LineGroupSocialPlatform feed:
                RemoveRangeAndKeepSome(lines, start, lines.Count, line => WriteLetterManager.Instance.AddCacheSocialPlatform(feed.SocialPlatformID, line));
                break;
            case LineGroupTV tv:
                // The last picture stays behind when the broadcast is over.
                var last = lines.FindLast(static line => line is LineScene or LineChangeTVScene);
                var isOnStage = last is LineScene && lines.IndexOf(last) >= start;
                RemoveRangeAndKeepSome(lines, start, lines.Count);
                if (!isOnStage)
                    Cache(new LineScene { SceneName = (last as LineChangeTVScene)?.Scene ?? tv.Scene });
                break;
            case LineGroupVideoCall:
                RemoveRangeAndKeepSome(lines, start, lines.Count);
                while (lines.Count(static line => line is LineScene) > 1)
                    RemoveFirst(LineType.Scene);
                break;
            default:
                RemoveRangeAndKeepSome(lines, start, lines.Count);
                break;
        }
    }

    /// <summary>Removes what only the view of a block showed, from this place on.</summary>
    /// <param name="removeCall">Gets each line that is removed.</param>
    public static void RemoveRangeAndKeepSome(List<LineComponent> cacheLines, int prevIndex, int count, Action<LineComponent>? removeCall = null)
    {
        foreach (var line in cacheLines.Skip(prevIndex).Take(count).Where(IsShownInside).ToList())
        {
            cacheLines.Remove(line);
            removeCall?.Invoke(line);
        }
    }

    private static bool IsShownInside(LineComponent line) => line is LineGroup or LineDialogue or LineFullLine or LineSendImage or LineAddComment
        or LineAddTweet or LineLetterDialogue or LineChangeChatType or LineChangePhoneCallType or LineVideoCallChange or LineChangeTVScene
        or LinePlayAnimState;

    private bool RemoveFirst(LineType type)
    {
        var index = lines.FindIndex(line => line.Type == type);
        if (index >= 0)
            lines.RemoveAt(index);
        return index >= 0;
    }

    private void RemoveAll(params LineType[] types) => lines.RemoveAll(line => types.Contains(line.Type));
}
