using Quorvel;
using Quorvel.Tutorial;

// The widgets that lines open. What a line waits for opens by Show, which says what goes on when the widget is missing. Who
// shows a question hands the answer to the block that asked, and ends its line when it has closed.
public partial class StoryUIManager
{
    private const string OnlyInFeed = "[DisplayComment] LineAddComment only use in SocialPlatform!";

    private readonly Dictionary<string, Component> widgets = [];

    private bool isAutoPlayOpen;

    /// <summary>Its buttons stand in the corner.</summary>
    public bool ShowsAutoPlay => Kept<UIAutoPlay>(UIAUTOPLAY)?.Object.ActiveInHierarchy == true;

    public void DisplayConfirmChoice(LineGroupConfirm group) => Confirm(UICONFIRMCHOICE, group);

    public void DisplayNameInputConfirm(LineGroupConfirm group) => Confirm(UINAMEINPUTCONFIRM, group);

    /// <summary>The clock on the speaker's side.</summary>
    /// <param name="line">Null when nobody asks, as on panels.</param>
    public UITimingChoiceBase? DisplayTimingChoices(LineDialogue? line) =>
        Theme.GetTimingChoiceName(line) is { } name ? Widget<UITimingChoiceBase>(name) : null;

    public UIAttributePreviewBase? DisplayAttributePreview() =>
        Widget<UIAttributePreviewBase>(UIATTRIBUTEPREVIEW + (StoryDirector.Instance.StoryConfig?.AttributePreviewTheme ?? AttributePreviewTheme.Common));

    public void InitAppearanceChoice(LineGroupAppearanceChoice group) => InitLookChoice(LoadThemed<UILookChoice>(UILOOKCHOICE, UIInteractable), group);

    public void InitPetChoice(LineGroupAppearanceChoice group) => InitLookChoice(LoadThemed<UILookChoice>(UIPETCHOICE, UIInteractable), group);

    public void InitWholeBodyChoice(LineGroupAppearanceChoice group) => InitLookChoice(Widget<UILookChoice>(UIWHOLEBODYCHOICE), group);

    public void DisplayComponentDisplay(LineGroupComponentDisplay group) =>
        Show<UIComponentDisplayRootBase>(UICOMPONENTDISPLAYROOT, root => root.Init(group), () => (Interpreter.CurLineComp as LineEmpty)?.EndExecute());

    public void DisplayComponentClose() => Kept<UIComponentDisplayRootBase>(UICOMPONENTDISPLAYROOT)?.Close();

    /// <summary>Lets the reader pick among the components on show; the view ends the block's question.</summary>
    public virtual void DisplayComponentChoice(LineGroupComponentChoice group)
    {
        if (Kept<UIComponentDisplayRootBase>(UICOMPONENTDISPLAYROOT)?.ShowChoice(group) != true)
            group.PickUnseen();
    }

    public void DisplayShowAppearance(LineShowAppearance line) => Show<UIShowAppearance>(SHOW_APPEARANCE, view =>
    {
        view.Init(line);
        view.Open();
    }, line.EndExecute);

    /// <param name="onExit">Gets the name that the reader entered.</param>
    public void DisplayNameInput(LineNameInput line, Action<string> onExit) =>
        Show<UINameInput>(NAME_INPUT, view => view.InitView(line, onExit), () => onExit(line.DefaultName));

    public void DisplayNameInputGroup(LineGroupNameInput group) => Show<UINameInputGroup>(NAME_INPUT_GROUP, view => view.InitView(group));

    /// <summary>Ends the line when this part of the name is entered.</summary>
    public void ChangeNameInputGroupPart(NameInputPart part)
    {
        if (Kept<UINameInputGroup>(NAME_INPUT_GROUP) is { } view)
        {
            view.RefreshView(part);
            return;
        }
        LogUtil.Error("UINameInputGroup NOT exist!!");
        Interpreter.EndExecute();
    }

    public void DisplayGenderChoice(LineGroupGenderChoice group) =>
        Show<UIGenderChoiceModern>(NAME_GENDER_CHOICE, view => view.InitView(group), () =>
        {
            group.Answer(isFirst: true);
            group.EndExecute();
        });

    public virtual void DisplayAddAttributeMessage(LineAttribute line) => ShowAttribute(line, ATTRIBUTE_POPUP_L, ATTRIBUTE_POPUP_R);

    public virtual void DisplaySubAttributeMessage(LineAttribute line) => ShowAttribute(line, ATTRIBUTE_SUB_POPUP_L, ATTRIBUTE_SUB_POPUP_R);

    /// <summary>Stays until it is removed; the story goes on.</summary>
    public virtual void DisplayCommonPopup(LinePopup line)
    {
        if (line.Content == "")
            return;
        Show<UICommonPopup>(COMMON_POP_UP, popup =>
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
        Show<UIAchievementPopup>(ACHIEVEMENT_POP_UP, popup =>
        {
            UIPopCache.ForceClosePop();
            popup.Open();
            popup.Init(line);
        });
    }

    public virtual void RemoveAllPopup()
    {
        Kept<UICommonPopup>(COMMON_POP_UP)?.TryClose();
        Kept<UIAchievementPopup>(ACHIEVEMENT_POP_UP)?.TryClose();
    }

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void DisplayComputerSearchView(LineSearchView line)
    {
        CloseCurDialogue();
        Show<UIComputerSearch>(COMPUTER_SEARCH_VIEW, view =>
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
        Show<UITitleMessageText>(TITLE_MESSAGE_TEXT, text =>
        {
            text.Init(line);
            text.Open();
        }, line.EndExecute);
    }

    /// <summary>Ends the line when the text is gone; at once when there is none.</summary>
    public virtual void RemoveAllSearchText()
    {
        if (Kept<UITitleMessageText>(TITLE_MESSAGE_TEXT) is { Object.ActiveSelf: true } text)
            text.TryClose();
        else
            Interpreter.EndExecute();
    }

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayInventoryView(bool shouldEndExecute, bool openFormStory, string? itemName)
    {
        if (Kept<UIInventoryViewModern>(INVENTORY_VIEW) is { } open)
        {
            // The line still waits for the one that was open.
            shouldEndExecute |= open.ShouldEndExecute;
            open.Object.Destroy();
        }
        Show<UIInventoryViewModern>(INVENTORY_VIEW, view =>
        {
            view.Init(shouldEndExecute, itemName, openFormStory);
            view.Open();
        }, shouldEndExecute ? Interpreter.EndExecute : null);
    }

    public bool ExistInventoryView() => Kept<UIInventoryViewModern>(INVENTORY_VIEW) is { Object.ActiveInHierarchy: true };

    /// <param name="command">Which step: the script's own word.</param>
    public void OpenInventoryTutorial(string text, string command)
    {
        ResetDialogFlow();
        Show(LoadThemed<UIInventoryTutorial>(INVENTORY_TUTORIAL_VIEW, UIOverlay), tutorial =>
        {
            tutorial.Init(text, command, Kept<UIInventoryViewModern>(INVENTORY_VIEW), HUDManager.StoryBottomMenu);
            tutorial.Open();
        }, TutorialManager.Instance.ForceFinishTutorial);
    }

    /// <param name="shouldEndExecute">Closing the view ends the current line.</param>
    public virtual void DisplayIdeaBoard(bool shouldEndExecute, UnlockWhenType unlockWhenType, string? conditionParam, bool openFormStory)
    {
        if (Kept<UIIdeaBoardModern>(IDEA_BOARD) is { } open)
        {
            shouldEndExecute |= open.ShouldEndExecute;
            open.Object.Destroy();
        }
        Show<UIIdeaBoardModern>(IDEA_BOARD, view =>
        {
            view.Init(shouldEndExecute, unlockWhenType, conditionParam, openFormStory);
            view.Open();
        }, shouldEndExecute ? Interpreter.EndExecute : null);
    }

    public bool IsIdeaBoardShow() => Kept<UIIdeaBoardModern>(IDEA_BOARD) is { IsShowing: true };

    /// <summary>Ends the line when the view is closed.</summary>
    public virtual void OpenPosterView(LineOpenPoster line)
    {
        ResetDialogFlow();
        Show(LoadThemed<UIOpenPosterViewModern>(CHARACTERPOSTER, UIInteractable), view =>
        {
            view._LinePoster = line;
            view.Open();
        }, line.EndExecute);
    }

    /// <summary>One at a time: nothing happens while another is on show.</summary>
    public void DisplayTopMessage(string localizeId, string key, string param)
    {
        const string name = POP_COMMON_TOP_MESSAGE;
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

    public void DisplayAutoPlay(LineGroupAutoPlay group)
    {
        isAutoPlayOpen = true;
        Widget<UIAutoPlay>(UIAUTOPLAY)?.Init(group);
    }

    public void CloseAutoPlay(LineGroupAutoPlay group)
    {
        isAutoPlayOpen = false;
        Kept<UIAutoPlay>(UIAUTOPLAY)?.Close();
    }

    /// <summary>Makes the scene of the call. One is there at a time.</summary>
    public void DisplayVideoCall(LineGroupVideoCall group)
    {
        if (VideoSceneManager.Instance is null)
            ResourcesAsset.Load<VideoSceneManager>(ResourcesRoute.UIWidget(VIDEODEALSCENE))?.Instantiate().Init(group);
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
    public void AddWriteLetter(LineLetterDialogue line) => ShowOnDevice<StoryUIContextWriteLetter>(letter => letter.AddWriteLetter(line), line);

    public void InstantAddWriteLetter(LineLetterDialogue line) => (curContext as StoryUIContextWriteLetter)?.InstantAddWriteLetter(line);

    public void ChangePhoneCallType(PhoneCallShowType showType, string displayName, string avatarName) =>
        (curContext as StoryUIContextPhoneCall)?.ChangePhoneCallType(showType, displayName, avatarName);

    public void ChangeChatType(ChatShowType showType, string displayName, string avatarName) =>
        (curContext as StoryUIContextChat)?.ChangeChatType(showType, displayName, avatarName);

    /// <summary>Ends the line when the reader has seen the picture.</summary>
    public void DisplayChatImage(LineSendImage line) => ShowOnDevice<StoryUIContextChat>(chat => chat.DisplayChatImage(line), line);

    public void InstantDisplayChatImage(LineSendImage line) => (curContext as StoryUIContextChat)?.InstantDisplayChatImage(line);

    public void ChangeChangeTVScene(string item, IReadOnlyList<TVCharacter> characters) =>
        (curContext as StoryUIContextTV)?.ChangeChangeTVScene(item, characters);

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayComment(LineAddComment line) => ShowOnDevice<StoryUIContextSocialPlatform>(feed => feed.DisplayComment(line), line, OnlyInFeed);

    public void InstantDisplayComment(LineAddComment line) => (curContext as StoryUIContextSocialPlatform)?.InstantDisplayComment(line);

    /// <summary>The line ends at the next tap.</summary>
    public void DisplayTweet(LineAddTweet line) => ShowOnDevice<StoryUIContextSocialPlatform>(feed => feed.DisplayTweet(line), line, OnlyInFeed);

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

    /// <summary>One answer may change several attributes: the second notice comes opposite the first, the next ones above them.</summary>
    private void ShowAttribute(LineAttribute line, string left, string right)
    {
        if (string.IsNullOrEmpty(line.IconFile))
            return;
        var taken = UIInteractable.Alive() ? UIInteractable.GetAllInChildren<UIAttributePopup>().ConvertAll(static notice => notice.Place) : [];
        var (isLeft, row) = Enumerable.Range(0, taken.Count + 1).Select(i => (i % 2 == 0 == line.ShouldShowLeft, i / 2)).First(place => !taken.Contains(place));
        Show(Widget<UIAttributePopup>(isLeft ? left : right, row), popup =>
        {
            popup.Place = (isLeft, row);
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

    private void ShowOnDevice<T>(Action<T> show, Line line, string? fault = null) where T : StoryUIContextBase
    {
        TakeOutDevices();
        // Of what was told beside the conversation.
        CloseCurDialogue();
        InContext(show, line.EndExecute, fault);
    }

    private void InContext<T>(Action<T> show, Action otherwise, string? fault = null) where T : StoryUIContextBase
    {
        if (curContext is T context)
        {
            show(context);
            return;
        }
        LogUtil.Error(fault ?? $"UIManager curContext should be {typeof(T).Name}");
        otherwise();
    }

    /// <summary>Made at the first use, then kept.</summary>
    /// <param name="copy">Above 0 where several show at once.</param>
    private T? Widget<T>(string name, int copy = 0) where T : Component
    {
        var key = copy == 0 ? name : $"{name} {copy}";
        if (Kept<T>(key) is { } kept)
            return kept;
        var made = LoadThemed<T>(name, UIInteractable);
        if (made is not null)
            widgets[key] = made;
        return made;
    }

    private T? Kept<T>(string name) where T : Component => widgets.GetValueOrDefault(name) is T kept && kept.Alive() ? kept : null;
}
