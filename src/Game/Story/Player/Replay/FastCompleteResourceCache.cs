using Quorvel;

/// <summary>
/// What a silent replay leaves on screen. Lines that a later one undoes or replaces are dropped; the others show their end state when
/// the replay ends.
/// </summary>
public sealed class FastCompleteResourceCache
{
    private readonly List<LineComponent> lines = [];

    /// <summary>The cameras are still turned to them, though others may have spoken unseen since.</summary>
    private LineDialogue? lastSpeaker;

    /// <summary>Whom they were turned to when they went near a point of the background.</summary>
    private LineDialogue? speakerAtZoom;

    public void Cache(LineComponent line)
    {
        if (line is LineDialogue dialogue)
        {
            TurnTo(dialogue);
            foreach (var shot in lines.OfType<LineModelZoom>())
                shot.IsTaken = true;
        }
        else if (line is LineScene or LineCameraMove or LineGroupPresentation)
            lastSpeaker = null;
        else if (line is LineCameraZoom)
            speakerAtZoom = lastSpeaker;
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
        else if (speaker.DisplayMode != DialogueDisplayMode.Invisible && !lines.Exists(line => line is LineGroupPresentation and not LineGroupAutoPlay))
            lastSpeaker = speaker;
    }

    /// <summary>The steps that show what is left, in the order of the script, each with its line.</summary>
    public List<(LineComponent Line, Action Show)> Take()
    {
        var steps = new List<(LineComponent, Action)>();
        foreach (var line in lines)
        {
            if (line is LineCameraZoom)
                AddTurn(speakerAtZoom);
            steps.Add((line, line.PrepareResource));
        }
        AddTurn(lastSpeaker);
        Clear();
        return steps;

        void AddTurn(LineDialogue? speaker)
        {
            if (speaker is not null)
                steps.Add((speaker, () => StoryDisplayManager.Instance.InstantTurnTo(speaker)));
        }
    }

    public void Clear()
    {
        lines.Clear();
        lastSpeaker = speakerAtZoom = null;
    }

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
