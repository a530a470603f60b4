using Quorvel;

// The widgets that lines open, each by Show: it says how the widget begins and what goes on without it, so that no line waits for ever. Who
// shows a question hands the answer to the block that asked, and ends its line when it has closed.
public partial class StoryUIManager
{
    private readonly Dictionary<string, Component> widgets = [];

    public void DisplayConfirmChoice(LineGroupConfirm group) => Confirm("UIConfirmChoice", group);

    public void DisplayNameInputConfirm(LineGroupConfirm group) => Confirm("UINameInputConfirm", group);

    /// <summary>The clock on the speaker's side.</summary>
    public UITimingChoiceBase? DisplayTimingChoices(LineDialogue line) =>
        Theme.GetTimingChoiceName(line) is { } name ? Widget<UITimingChoiceBase>(name) : null;

    public UIAttributePreviewBase? DisplayAttributePreview() =>
        Widget<UIAttributePreviewBase>("UIAttributePreview" + (StoryDirector.Instance.StoryConfig?.AttributePreviewTheme ?? AttributePreviewTheme.Common));

    public void InitAppearanceChoice(LineGroupAppearanceChoice group) => InitLookChoice(LoadThemed<UILookChoice>("UILookChoice", UIInteractable), group);

    public void InitPetChoice(LineGroupAppearanceChoice group) => InitLookChoice(LoadThemed<UILookChoice>("UIPetChoice", UIInteractable), group);

    public void InitWholeBodyChoice(LineGroupAppearanceChoice group) => InitLookChoice(Widget<UILookChoice>("UIWholeBodyChoice"), group);

    public void DisplayComponentDisplay(LineGroupComponentDisplay group) =>
        Show<UIComponentDisplayRootBase>("UIComponentDisplayRoot", root => root.Init(group), () => (Interpreter.CurLineComp as LineEmpty)?.EndExecute());

    public void DisplayComponentClose() => Kept<UIComponentDisplayRootBase>("UIComponentDisplayRoot")?.Close();

    /// <summary>Lets the reader pick among the components on show; the view ends the block's question.</summary>
    public virtual void DisplayComponentChoice(LineGroupComponentChoice group)
    {
        if (Kept<UIComponentDisplayRootBase>("UIComponentDisplayRoot")?.ShowChoice(group) != true)
            group.PickUnseen();
    }

    public void DisplayShowAppearance(LineShowAppearance line) => Show<UIShowAppearance>("UIShowAppearance", view =>
    {
        view.Init(line);
        view.Open();
    }, line.EndExecute);

    /// <param name="onExit">Gets the name that the reader entered.</param>
    public void DisplayNameInput(LineNameInput line, Action<string> onExit) =>
        Show<UINameInput>("UINameInput", view => view.InitView(line, onExit), () => onExit(line.DefaultName));

    public void DisplayNameInputGroup(LineGroupNameInput group) => Show<UINameInputGroup>("UINameInputGroup", view => view.InitView(group));

    /// <summary>Ends the line when this part of the name is entered.</summary>
    public void ChangeNameInputGroupPart(NameInputPart part)
    {
        if (Kept<UINameInputGroup>("UINameInputGroup") is { } view)
        {
            view.RefreshView(part);
            return;
        }
        LogUtil.Error("UINameInputGroup NOT exist!!");
        Interpreter.EndExecute();
    }

    public void DisplayGenderChoice(LineGroupGenderChoice group) =>
        Show<UIGenderChoiceModern>("UIGenderChoiceConfirm", view => view.InitView(group), () =>
        {
            group.Answer(isFirst: true);
            group.EndExecute();
        });

    public virtual void DisplayAddAttributeMessage(LineAttribute line) => ShowAttribute(line, "UIAttributePopup");

    public virtual void DisplaySubAttributeMessage(LineAttribute line) => ShowAttribute(line, "UIAttributeSubPopup");

    /// <summary>Stays until it is removed; the story goes on.</summary>
    public virtual void DisplayCommonPopup(LinePopup line)
    {
        if (line.Content == "")
            return;
        Show<UICommonPopup>("UICommonPopup", popup =>
        {
            UIPopCache.ForceClosePop();
            popup.Init(line);
            popup.Open();
        });
    }

    /// <summary>Stays until it is removed; the story goes on.</summary>
    public virtual void DisplayAchievementPopup(LinePopup line)
    {
        if (line.Content == "")
            return;
        Show<UIAchievementPopup>("UIAchievementPopup", popup =>
        {
            UIPopCache.ForceClosePop();
            popup.Open();
            popup.Init(line);
        });
    }

    public virtual void RemoveAllPopup()
    {
        Kept<UICommonPopup>("UICommonPopup")?.TryClose();
        Kept<UIAchievementPopup>("UIAchievementPopup")?.TryClose();
    }

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void DisplayComputerSearchView(LineSearchView line)
    {
        CloseCurDialogue();
        Show<UIComputerSearch>("UIComputerSearch", view =>
        {
            view.Init(line);
            view.Open();
        }, line.EndExecute);
    }

    /// <summary>Ends the line when the text has been read. The text stays until it is removed.</summary>
    public virtual void DisplayTitleMessageText(LineSearchText line)
    {
        CloseCurDialogue();
        if (line.Content == "")
        {
            line.EndExecute();
            return;
        }
        Show<UITitleMessageText>("UITitleMessageText", text =>
        {
            text.Init(line);
            text.Open();
        }, line.EndExecute);
    }

    /// <summary>Ends the line when the text is gone; at once when there is none.</summary>
    public virtual void RemoveAllSearchText()
    {
        if (Kept<UITitleMessageText>("UITitleMessageText") is { Object.ActiveSelf: true } text)
            text.TryClose();
        else
            Interpreter.EndExecute();
    }

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayInventoryView(bool shouldEndExecute, bool openFormStory, string? itemName)
    {
        if (Kept<UIInventoryViewModern>("UIInventoryView") is { } open)
        {
            // The line still waits for the one that was open.
            shouldEndExecute |= open.ShouldEndExecute;
            open.Object.Destroy();
        }
        Show<UIInventoryViewModern>("UIInventoryView", view =>
        {
            view.Init(shouldEndExecute, itemName, openFormStory);
            view.Open();
        }, shouldEndExecute ? Interpreter.EndExecute : null);
    }

    public bool ExistInventoryView() => Kept<UIInventoryViewModern>("UIInventoryView") is { Object.ActiveInHierarchy: true };

    /// <param name="command">Which step: the script's own word.</param>
    public void OpenInventoryTutorial(string text, string command)
    {
        ResetDialogFlow();
        Show(LoadThemed<UIInventoryTutorial>("UIInventoryTutorial", UIOverlay), tutorial =>
        {
            tutorial.Init(text, command, Kept<UIInventoryViewModern>("UIInventoryView"), HUDManager.StoryBottomMenu);
            tutorial.Open();
        }, Interpreter.EndExecute);
    }

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayIdeaBoard(bool shouldEndExecute, UnlockWhenType unlockWhenType, string? conditionParam, bool openFormStory)
    {
        if (Kept<UIIdeaBoardModern>("UIIdeaBoard") is { } open)
        {
            shouldEndExecute |= open.ShouldEndExecute;
            open.Object.Destroy();
        }
        Show<UIIdeaBoardModern>("UIIdeaBoard", view =>
        {
            view.Init(shouldEndExecute, unlockWhenType, conditionParam, openFormStory);
            view.Open();
        }, shouldEndExecute ? Interpreter.EndExecute : null);
    }

    public bool IsIdeaBoardShow() => Kept<UIIdeaBoardModern>("UIIdeaBoard") is { IsShowing: true };

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void OpenPosterView(LineOpenPoster line)
    {
        ResetDialogFlow();
        Show(LoadThemed<UIOpenPosterViewModern>("UIOpenPoster", UIInteractable), view =>
        {
            view._LinePoster = line;
            view.Open();
        }, line.EndExecute);
    }

    /// <summary>One at a time: nothing happens while another is on show.</summary>
    public void DisplayTopMessage(string localizeId, string key, string param)
    {
        const string name = "UIPopCommonTopMessage";
        var known = Kept<UIPopCommonTopMessage>(name);
        if (known is { Object.ActiveInHierarchy: true })
            return;
        var message = known ?? LoadWidget<UIPopCommonTopMessage>($"UI/{UIStyleManager.Instance.GetUIFolderName(name)}/PopWindow/{name}", UIOverlay);
        if (message is null)
            return;
        widgets[name] = message;
        message.Init(localizeId, key, param);
        message.Open();
    }

    public void DisplayAutoPlay(LineGroupAutoPlay group) => Widget<UIAutoPlay>("UIAutoPlay")?.Init(group);

    public void CloseAutoPlay(LineGroupAutoPlay group) => Kept<UIAutoPlay>("UIAutoPlay")?.Close();

    /// <summary>Makes the scene of the call. One is there at a time.</summary>
    public void DisplayVideoCall(LineGroupVideoCall group)
    {
        if (VideoSceneManager.Instance is null)
            ResourcesAsset.Load<VideoSceneManager>(ResourcesRoute.UIWidget("VideoDealScene"))?.Instantiate().Init(group);
    }

    public void HideVideoCall() => VideoSceneManager.Instance?.Destory();

    // What only one presentation can show. Elsewhere it is a slip of the script, and the line ends.

    /// <summary>Ends the line when the text stands in the letter or article.</summary>
    public virtual void AddLetterLine(LineFullLine line)
    {
        switch (curContext)
        {
            case StoryUIContextLetter letter:
                letter.AddLetterLine(line);
                break;
            case StoryUIContextArticle article:
                article.AddArticleLine(line);
                break;
            default:
                LogUtil.Error("UIManager curContext should be StoryUIContextLetter or StoryUIContextArticle");
                line.EndExecute();
                break;
        }
    }

    public virtual void InstantAddLetterLine(string text)
    {
        if (curContext is StoryUIContextLetter letter)
            letter.InstantAddLetterLine(text);
        else if (curContext is StoryUIContextArticle article)
            article.InstantAddArticleLine(text);
        else
            LogUtil.Error($"UIManager curContext is {curContext?.GetType().Name}");
    }

    public virtual void EndLetter(Action onFinish) => InContext<StoryUIContextLetter>(letter => letter.EndLetter(onFinish), onFinish);

    public virtual void EndArticle(Action onFinish) => InContext<StoryUIContextArticle>(article => article.EndArticle(onFinish), onFinish);

    public virtual void EndWriteLetter(Action onFinish) => InContext<StoryUIContextWriteLetter>(letter => letter.EndLetter(onFinish), onFinish);

    public virtual void InstantEndWriteLetter(Action onFinish) =>
        InContext<StoryUIContextWriteLetter>(letter => letter.InstantEndLetter(onFinish), onFinish);

    /// <summary>Ends the line when its text is written.</summary>
    public void AddWriteLetter(LineLetterDialogue line) => InContext<StoryUIContextWriteLetter>(letter => letter.AddWriteLetter(line), line.EndExecute);

    public void InstantAddWriteLetter(LineLetterDialogue line) => (curContext as StoryUIContextWriteLetter)?.InstantAddWriteLetter(line);

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName) =>
        (curContext as StoryUIContextPhoneCall)?.ChangePhoneCallType(showType, displayName, avatarName);

    public void ChangeChatType(ChatShowType showType, string displayName, string avatarName) =>
        (curContext as StoryUIContextChat)?.ChangeChatType(showType, displayName, avatarName);

    /// <summary>Ends the line when the reader has seen the picture.</summary>
    public void DisplayChatImage(LineSendImage line) => InContext<StoryUIContextChat>(chat => chat.DisplayChatImage(line), line.EndExecute);

    public void InstantDisplayChatImage(LineSendImage line) => (curContext as StoryUIContextChat)?.InstantDisplayChatImage(line);

    public void ChangeChangeTVScene(string item, IReadOnlyList<TVCharacter> characters) =>
        (curContext as StoryUIContextTV)?.ChangeChangeTVScene(item, characters);

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayComment(LineAddComment line) => InContext<StoryUIContextSocialPlatform>(feed => feed.DisplayComment(line), line.EndExecute);

    public void InstantDisplayComment(LineAddComment line) => (curContext as StoryUIContextSocialPlatform)?.InstantDisplayComment(line);

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayTweet(LineAddTweet line) => InContext<StoryUIContextSocialPlatform>(feed => feed.DisplayTweet(line), line.EndExecute);

    public void InstantDisplayTweet(LineAddTweet line) => (curContext as StoryUIContextSocialPlatform)?.InstantDisplayTweet(line);

    private void Confirm(string name, LineGroupConfirm group) => Show<UIConfirmChoice>(name, view => view.InitConfirmChoice(group), () =>
    {
        group.Answer(isYes: true);
        group.EndExecute();
    });

    private static void InitLookChoice(UILookChoice? view, LineGroupAppearanceChoice group) => Show(view, shown => shown.InitView(group), () =>
    {
        StoryDirector.Instance.SaveChoice(group.Tag, group.Options[0].ChoiceLetter!);
        TamberEventManager.Raise(new ConfirmAppearanceChoiceEvent(0));
    });

    private void ShowAttribute(LineAttribute line, string name)
    {
        if (string.IsNullOrEmpty(line.IconFile))
            return;
        Show<UIAttributePopup>(name + (line.ShouldShowLeft ? "L" : "R"), popup =>
        {
            popup.Init(line);
            popup.Open();
        });
    }

    /// <summary>Shows the kept widget of this name.</summary>
    private void Show<T>(string name, Action<T> begin, Action? otherwise = null) where T : Component => Show(Widget<T>(name), begin, otherwise);

    /// <summary>The one way in which a line shows a widget. One that is missing, or fails to begin, costs the reader only itself.</summary>
    /// <param name="otherwise">Ends the line that waits for the widget.</param>
    private static void Show<T>(T? widget, Action<T> begin, Action? otherwise = null) where T : Component
    {
        if (widget is not null)
            try
            {
                begin(widget);
                return;
            }
            catch (Exception fault)
            {
                CrashlyticsUtility.LogHandledException($"[StoryUIManager] {typeof(T).Name} can't be shown", fault);
                widget.Object.Destroy();
            }
        otherwise?.Invoke();
    }

    private void InContext<T>(Action<T> show, Action otherwise) where T : StoryUIContextBase
    {
        if (curContext is T context)
        {
            show(context);
            return;
        }
        LogUtil.Error($"UIManager curContext should be {typeof(T).Name}");
        otherwise();
    }

    /// <summary>Made at the first use, then kept.</summary>
    private T? Widget<T>(string name) where T : Component
    {
        if (Kept<T>(name) is { } kept)
            return kept;
        var made = LoadThemed<T>(name, UIInteractable);
        if (made is not null)
            widgets[name] = made;
        return made;
    }

    private T? Kept<T>(string name) where T : Component => widgets.GetValueOrDefault(name) is T kept && kept.Alive() ? kept : null;
}
