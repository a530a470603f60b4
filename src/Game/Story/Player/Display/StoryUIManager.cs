using Quorvel;
using Quorvel.UI;

/// <summary>
/// The widgets of the story screen, loaded when they are first needed and then kept. How dialogue and choices show is up to the context of
/// the present mode. Lives on the display facade's object and is made anew for each story scene. A widget without a template costs the
/// reader only itself: what waits for it goes on.
/// </summary>
public partial class StoryUIManager : Component
{
    private readonly Dictionary<string, UIDialogBox> dialoguePool = [];
    private readonly Dictionary<string, UIPhoneChat> phoneChats = [];
    private readonly Dictionary<string, UIPhoneSocialPlatform> phoneSocialPlatforms = [];
    private readonly Dictionary<string, SceneObject> viewCache = [];
    private StoryUIContextBase? curContext;

    public StoryTheme Theme { get; private set; } = new ThemeModern();

    /// <summary>Catches the taps that go anywhere. Null without a story screen.</summary>
    public UIScreenBtn? ScreenBtn { get; protected set; }

    public StoryHUDManager HUDManager { get; } = new();

    public static SceneObject? UIOverlay => UIStoryScene.UIOverlay;

    public static SceneObject? UIInteractable => UIStoryScene.UIInteractable;

    /// <summary>Of chats and feeds.</summary>
    public static SceneObject? StoryMiddleUISafeRoot => UIChiefDirector.Instance?.StoryMiddleUISafeRoot;

    protected static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    public virtual void Init()
    {
        Theme = StoryThemeFactory.MakeStoryTheme("Modern");
        InitScreenBtn();
        HUDManager.Init();
    }

    /// <summary>Once.</summary>
    public void InitScreenBtn()
    {
        if (!ScreenBtn.Alive())
            ScreenBtn = LoadWidget<UIScreenBtn>(ResourcesRoute.UIWidget(SCREEN_BTN), UIStoryScene.UIScreenBtnParent);
    }

    protected override void OnDestroy() => HUDManager.RemoveListener();

    // The context counts as long as it is held, even in the frame in which it was replaced: its way out is still to come.

    /// <summary>Makes the context the current one at once; the answer is its way in.</summary>
    public Tween OnEnterContext(StoryUIContextBase context, LineComponent line)
    {
        curContext = context;
        return new Sequence().Append(context.OnEnter(line));
    }

    public Tween OnExitContext() => new Sequence().Append(curContext?.OnExit());

    public void OnInstantEnterContext(StoryUIContextBase context, LineComponent line)
    {
        curContext = context;
        context.OnInstantEnter(line);
    }

    public void OnInstantExitContext() => curContext?.OnInstantExit();

    /// <param name="contextType">Exactly this class.</param>
    public bool IsContextTransitionSame(Type contextType) => curContext?.GetType() == contextType;

    public DialogType DialogType() => curContext?.GetDialogType() ?? global::DialogType.Default;

    /// <summary>Seconds before the box of a line opens.</summary>
    public float GetDialogStartDelay() => DialogType() == global::DialogType.VideoCall ? VideoSceneManager.Instance?._DialogStartDelay ?? 0 : 0;

    public void DisplayDialogue(LineDialogue line)
    {
        TakeOutDevices();
        curContext?.DisplayDialogue(line);
    }

    /// <summary>Only a chat still shows what was said before.</summary>
    public void InstantDisplayDialogue(LineDialogue line) => (curContext as StoryUIContextChat)?.InstantDisplayDialogue(line);

    public void DisplayChoices(LineGroupChoice group)
    {
        TakeOutDevices();
        curContext?.DisplayChoice(group);
    }

    /// <summary>Ends the line.</summary>
    public virtual void DisplayItemChoiceAction(LineItemDisplay line)
    {
        if (curContext is not null)
            curContext.DisplayItemChoiceAction(line);
        else
            line.EndExecute();
    }

    public void CheckCloseCurrentDialogue(LineDialogue line) => curContext?.CheckCloseCurrentDialogue(line);

    public virtual void CloseCurDialogue() => curContext?.CloseCurDialogue();

    public virtual void ResetDialogFlow() => curContext?.ResetDialogFlow();

    /// <summary>The chapter begins anew: also what was written in it goes.</summary>
    public void ResetUI()
    {
        ResetDialogFlow();
        ForgetConversations();
        ClearInteractables();
        // What stood beside a question that nobody has answered.
        ActivitiesBesideChoice.Hide();
        TamberEventManager.Raise(new HideDiamondStatusEvent());
    }

    /// <summary>Everything goes out of sight; nothing is lost. What the lines are read on comes back with the next of them.</summary>
    public virtual void CloseAllUI()
    {
        ResetDialogFlow();
        DeactivateInteractables();
        DeactivateDialog();
    }

    /// <summary>The widgets are loaded again when they are next needed.</summary>
    public void ClearInteractables()
    {
        foreach (var widget in Children(UIInteractable))
            widget.Destroy();
    }

    /// <summary>But for notices, which go by themselves: a picture may follow the answer that they speak of.</summary>
    public void DeactivateInteractables()
    {
        foreach (var widget in Children(UIInteractable))
            if (widget.Get<UIAttributePopup>() is null)
                widget.SetActive(false);
    }

    public void DeactivateDialog()
    {
        Deactivate(StoryMiddleUISafeRoot);
        Deactivate(UIStoryScene.UIDialogue);
    }

    // Dialogue boxes: one of each kind. Null when the line's speaker stands nowhere or the box has no template.

    public UIDialogBox? GetDialogBox(LineDialogue line) => GetDialogBox(line, DIALOGUE);

    public UIDialogBox? GetVideoDialogBox(LineDialogue line) => GetDialogBox(line, VIDEO_DIALOGUE);

    public UIDialogBox? GetVideoFullRectDialogBox(LineDialogue line) => GetDialogBox(line, VIDEO_FULLRECT_DIALOGUE);

    public UIDialogBox? GetPhoneCallDialogBox(LineDialogue line)
    {
        var isHeard = !line.IsCenterDialogue && line.TalkingMode != CommandConstants.THINK;
        return GetPooledBox(Theme.GetPhoneCallDialogueBoxName(line), (isHeard ? PHONE_CALL_DIALOGUE : DIALOGUE) + "/");
    }

    public UIDialogBox? GetTVDialogBox(LineDialogue line) =>
        GetPooledBox(Theme.GetTVDialogueBoxName(line), (line.IsCenterDialogue ? DIALOGUE : TV_DIALOGUE) + "/");

    private UIDialogBox? GetDialogBox(LineDialogue line, string folder) =>
        Theme.GetDialogueBoxName(line) is { } name ? GetPooledBox($"{folder}/{name}", "") ?? GetOtherBox() : null;

    /// <summary>For a line whose own box is missing: its words matter more than its looks.</summary>
    private UIDialogBox? GetOtherBox() =>
        GetPooledBox($"{DIALOGUE}/UINarrator", "") ?? GetPooledBox($"{DIALOGUE}/UIDialogL", "") ?? GetPooledBox($"{DIALOGUE}/UIDialogR", "");

    private UIDialogBox? GetPooledBox(string? key, string folder)
    {
        if (key is null)
            return null;
        if (dialoguePool.TryGetValue(key, out var known) && known.Alive())
            return known;
        var box = LoadThemed<UIDialogBox>(folder + key, UIStoryScene.UIDialogue);
        if (box is not null)
            dialoguePool[key] = box;
        return box;
    }

    // Conversations: one view for each id, and a fresh one whenever there is none.

    public UIPhoneChat? GetPhoneChat(LineGroupChat group) =>
        GetConversation(phoneChats, PHONE_CHAT, group.ChatID, (chat, id) => chat.InitDialogue(group, id));

    public UIPhoneSocialPlatform? GetPhoneSocialPlatform(LineGroupSocialPlatform group) =>
        GetConversation(phoneSocialPlatforms, PHONE_SOCIAL_PLATFORM, group.SocialPlatformID, (feed, id) => feed.InitContent(group, id));

    private T? GetConversation<T>(Dictionary<string, T> known, string name, string? id, Action<T, string> init) where T : Component
    {
        if (!string.IsNullOrEmpty(id) && known.TryGetValue(id, out var open) && open.Alive())
            return open;
        var view = LoadThemed<T>(name, StoryMiddleUISafeRoot);
        if (view is null || string.IsNullOrEmpty(id))
            return view;
        known[id] = view;
        init(view, id);
        return view;
    }

    private void ForgetConversations()
    {
        foreach (var view in phoneChats.Values.Concat<Component>(phoneSocialPlatforms.Values))
            view.Object.Destroy();
        phoneChats.Clear();
        phoneSocialPlatforms.Clear();
        DestoryLetter();
    }

    // The written letter stays while the story goes on around it.

    public void AddViewCache(string path, SceneObject view) => viewCache.TryAdd(path, view);

    /// <summary>Switched on again. Null when there is none any more.</summary>
    public SceneObject? GetViewCache(string path)
    {
        if (!viewCache.TryGetValue(path, out var view))
            return null;
        if (!view.Alive())
        {
            viewCache.Remove(path);
            return null;
        }
        view.SetActive(true);
        return view;
    }

    public void RemoveViewCache(string path) => viewCache.Remove(path);

    public virtual void DestoryLetter()
    {
        var path = ResourcesRoute.UIWidget(Theme.ToString()!, "UIWriteLetter");
        if (viewCache.Remove(path, out var letter) && letter.Alive())
            letter.Destroy();
    }

    public virtual void InstantDestoryLetter() => DestoryLetter();

    /// <summary>A view as the story's theme has it; whoever asks keeps it. Null without the template, and without a story screen to put it on.</summary>
    public T? LoadThemed<T>(string name, SceneObject? parent) where T : Component => LoadWidget<T>(ResourcesRoute.UIWidget(Theme.ToString()!, name), parent);

    private static T? LoadWidget<T>(string path, SceneObject? parent) where T : Component =>
        parent.Alive() ? ResourcesAsset.Load<T>(path)?.Instantiate(parent) : null;

    private void TakeOutDevices()
    {
        curContext?.TakeOutDevice();
        if (isAutoPlayOpen)
            Kept<UIAutoPlay>(UIAUTOPLAY)?.Open();
    }

    private static void Deactivate(SceneObject? layer)
    {
        foreach (var widget in Children(layer))
            widget.SetActive(false);
    }

    private static SceneObject[] Children(SceneObject? layer) => layer.Alive() ? [.. layer.Children] : [];
}
