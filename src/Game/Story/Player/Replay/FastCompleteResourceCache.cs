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

    /// <summary>Every node that a replay passes.</summary>
    public void Pass(LineComponent line)
    {
        if (!LeavesSpeaker(line))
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
        else if (line is LineScene or LineCameraMove || IsMode(line))
            (side, entrance) = (CameraMoveDirection.Center, null);
        else if (line is LineCameraZoom or LineModelZoom)
            sides[line] = side;
        switch (line)
        {
            // Only a chat shows what was said before, and only letters and articles what was written.
            case LineDialogue said when !IsOpen(LineType.GroupChat) || StoryUIContextChat.IsBesideChat(said):
            case LineFullLine when !IsOpen(LineType.GroupLetter) && !IsOpen(LineType.GroupArticle):
                break;
            case LineEffect effect:
                // However often it was added, it is there once.
                lines.RemoveAll(earlier => earlier is LineEffect same && same.FixedEffectName == effect.FixedEffectName);
                if (effect.IsAdd())
                    lines.Add(effect);
                break;
            case LinePopup popup:
                AddOrUndo(popup, popup.IsRemove(), earlier => earlier.IsAdd());
                break;
            case LineSearchText text:
                AddOrUndo(text, text.IsRemove(), earlier => earlier.IsAdd());
                break;
            case LineDestoryWriteLetter:
                RemoveAll(LineType.LetterDialogue);
                break;
            case LineScene:
                // A first scene keeps the zoom that was set for it.
                if (RemoveFirst(LineType.Scene))
                    RemoveAll(LineType.CameraZoom, LineType.ChangeSceneAnim);
                lines.Add(line);
                break;
            case LineCameraZoom { Anchor.X: < 0 }:
                // It is nearer to the point that an earlier one went to.
                lines.Add(line);
                break;
            case LineGroup group:
                OpenOrClose(group);
                break;
            case LineDialogue or LineFullLine or LineSendImage or LineAddComment or LineAddTweet or LineModelZoom or LineChangeDefaultEmotion:
                lines.Add(line);
                break;
            default:
                RemoveFirst(line.Type);
                lines.Add(line);
                break;
        }
    }

    /// <summary>Somebody spoke on stage, in a line or in the question of a choice.</summary>
    public void TurnTo(LineDialogue speaker)
    {
        if (IsOpen(LineType.GroupTV) || IsOpen(LineType.GroupVideoCall))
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
            else if (speaker.IDName != entrance?.IDName)
                entrance = speaker;
        }
    }

    /// <summary>The steps that show what is left, in the order of the script, each with its line.</summary>
    /// <param name="next">With it the reader goes on.</param>
    public List<(LineComponent Line, Action Show)> Take(LineComponent? next)
    {
        var steps = new List<(LineComponent, Action)>();
        foreach (var line in lines)
        {
            if (sides.TryGetValue(line, out var turnedTo))
                steps.Add((line, () => StoryDisplayManager.Instance.InstantTurn(turnedTo)));
            steps.Add((line, line.PrepareResource));
        }
        var last = side;
        if (lines.Count > 0)
            steps.Add((lines[^1], () => StoryDisplayManager.Instance.InstantTurn(last)));
        if (entrance is not null && (next as LineDialogue ?? (next as LineGroupChoice)?.PromptLine) is { } going
            && going.IDName == entrance.IDName && going.EnterPosition != entrance.EnterPosition)
            steps.Add((entrance, entrance.PrepareResource));
        Clear();
        return steps;
    }

    public void Clear()
    {
        lines.Clear();
        sides.Clear();
        (side, entrance) = (CameraMoveDirection.Center, null);
    }

    /// <summary>The block changes how everything is shown; the cameras begin in the middle.</summary>
    private static bool IsMode(LineComponent line) => line is LineGroupPresentation and not (LineGroupAutoPlay or LineGroupAnim);

    /// <summary>Everything else sends whoever is on stage away.</summary>
    private static bool LeavesSpeaker(LineComponent line) => line is LineDialogue or LineGroupChoice { IsAskedOnStage: true } or LineGroupChoiceOptions
        or LineGroupMultiRoute or LineGroupRoute or LineGroupIf or LineGroupCondition or LineGroupAutoPlay or LineTag or LineAttribute or LineFoldAttributes
        or LineItem or LineAudio or LineDelay or LinePopup or LineModelZoom or LineChangeAppearance or LineChangeDefaultEmotion or LineSingleComment
        || (line is LineEffect effect && (!effect.IsAdd() || effect.CharacterName != ""));

    private bool IsOpen(LineType type) => lines.Exists(line => line.Type == type);

    private void AddOrUndo<T>(T line, bool undoes, Predicate<T> isUndone) where T : LineComponent
    {
        var undone = undoes ? lines.FindIndex(earlier => earlier is T same && isUndone(same)) : -1;
        if (undone >= 0)
            lines.RemoveAt(undone);
        else
            lines.Add(line);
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
        var inside = lines.GetRange(start + 1, lines.Count - start - 1).FindAll(IsShownInside);
        lines.RemoveAt(start);
        lines.RemoveAll(inside.Contains);
        switch (group)
        {
            case LineGroupChat chat:
                inside.ForEach(line => WriteLetterManager.Instance.AddCacheChat(chat.ChatID, line));
                break;
            case LineGroupSocialPlatform feed:
                inside.ForEach(line => WriteLetterManager.Instance.AddCacheSocialPlatform(feed.SocialPlatformID, line));
                break;
            case LineGroupTV tv:
                // The studio stays behind when the broadcast is over.
                var scene = inside.OfType<LineChangeTVScene>().LastOrDefault()?.Scene ?? tv.Scene;
                Cache(new LineScene { SceneName = scene });
                break;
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
