using Quorvel;

/// <summary>
/// The one way in which a running story changes what is on screen. Each display has two forms: the plain one plays out in front of
/// the reader and runs its continuation at the end; the one named Instant gives the same end state at once, for a reopened chapter.
/// What hasn't played to its end when the story is left or begun anew never continues. A chapter also plays without a screen: put a
/// derived class on an object before the story starts, and it is the <see cref="Singleton{T}.Instance"/>.
/// </summary>
public partial class StoryDisplayManager : Singleton<StoryDisplayManager>
{
    /// <summary>The animations of the last operation. Earlier ones play on, but are no longer ended with the others.</summary>
    private readonly TweenRecorder tweenRecorder = new();

    /// <summary>Stands for the present reading: continuations of an earlier one hold another.</summary>
    private object reading = new();

    public StoryUIManager UIManager { get; protected set; } = null!;

    public CharacterDisplayManager CharManager { get; protected set; } = new();

    public SceneBackgroundManager BGManager { get; protected set; } = new();

    public CameraManager CamManager { get; protected set; } = new();

    public StoryEffectManager EffectManager { get; protected set; } = new();

    public ScriptControlledEffectManager ScriptEffectManager { get; } = new();

    /// <summary>Games can be played.</summary>
    public virtual bool HasScreen => true;

    /// <summary>A character moves for a dialogue line: a tap on a finished page waits.</summary>
    public bool IsInDialogTween { get; set; }

    /// <summary>No character is on the way for a dialogue line: a tap may end the typing.</summary>
    public bool CharacterMoveOver => CharManager.CharacterMoveOver;

    protected static ScriptInterpreter Interpreter => StoryDirector.Instance.ScriptInterpreter;

    /// <summary>Makes everything anew for a story scene and enters plain reading.</summary>
    public virtual void Init()
    {
        KillAllTweens();
        AddUIManager();
        CharManager.CharacterStorage.ClearAll();
        CharManager = new CharacterDisplayManager();
        BGManager = new SceneBackgroundManager();
        CamManager = new CameraManager();
        EffectManager = new StoryEffectManager();
        MakeContextTransitionToDefault();
        UIManager.Init();
        CharManager.Init();
        BGManager.Init();
        CamManager.Init();
    }

    public virtual void AddUIManager()
    {
        if (UIManager.Alive())
            UIManager.Destroy();
        UIManager = Object.Add<StoryUIManager>();
    }

    /// <summary>A tap meant for the line before must not reach the next one.</summary>
    public virtual void ClearTapAction()
    {
        if (UIManager.Alive() && UIManager.ScreenBtn.Alive())
            UIManager.ScreenBtn.Unregister();
    }

    /// <summary>Taps reach what lies under the catcher, until a view registers an action again.</summary>
    public virtual void SwitchOffTaps()
    {
        if (UIManager.Alive() && UIManager.ScreenBtn.Alive())
            UIManager.ScreenBtn.ToggleActive(false);
    }

    // Presentation modes: a context for the interface and one for the characters, which live on this object until the next change.

    /// <summary>Back to plain reading; ends when the old presentation has left.</summary>
    public virtual Tween MakeContextTransitionToDefault() =>
        MakeContextTransition<StoryUIContextDefault, CharacterDisplayContextDefault>(new LineDialogue());

    public virtual void MakeInstantContextTransitionToDefault() =>
        MakeInstantContextTransition<StoryUIContextDefault, CharacterDisplayContextDefault>(new LineDialogue());

    /// <param name="line">Opens the mode.</param>
    public Tween MakeContextTransition<TUIContext, TCharContext>(LineComponent line)
        where TUIContext : StoryUIContextBase, new()
        where TCharContext : CharacterDisplayContextBase, new()
    {
        tweenRecorder.Clear();
        // The old contexts answer until the end of the frame.
        DestroyContextComponents();
        var leaving = new Sequence().Append(CharManager.OnExitContext()).Insert(0, UIManager.OnExitContext());
        var uiContext = Object.Add<TUIContext>();
        var charContext = Object.Add<TCharContext>();
        var entering = new Sequence().Append(CharManager.OnEnterContext(charContext, line)).Insert(0, UIManager.OnEnterContext(uiContext, line));
        return Record(new Sequence().Append(leaving).Append(entering));
    }

    /// <summary>The scene's camera returns to the middle meanwhile.</summary>
    public Tween MakeContextTransitionToSpecial<TUIContext, TCharContext>(LineComponent line)
        where TUIContext : StoryUIContextBase, new()
        where TCharContext : CharacterDisplayContextBase, new()
    {
        tweenRecorder.Clear();
        var settings = SpecialContextSettings.Current;
        var wait = CamManager.IsSceneCameraCentralized() ? 0 : settings.CentralizeCamDelay;
        var camera = CamManager.DOCentralizeSceneCamera();
        var transition = MakeContextTransition<TUIContext, TCharContext>(line);
        return Record(new Sequence().AppendInterval(wait).Append(camera).Insert(settings.TransitionDelay, transition));
    }

    public void MakeInstantContextTransition<TUIContext, TCharContext>(LineComponent line)
        where TUIContext : StoryUIContextBase, new()
        where TCharContext : CharacterDisplayContextBase, new()
    {
        CharManager.OnInstantExitContext();
        UIManager.OnInstantExitContext();
        DestroyContextComponents();
        var uiContext = Object.Add<TUIContext>();
        var charContext = Object.Add<TCharContext>();
        CharManager.OnInstantEnterContext(charContext, line);
        UIManager.OnInstantEnterContext(uiContext, line);
    }

    /// <param name="uiContextType">The exact class of a presentation's UI context.</param>
    public virtual bool IsContextTransitionSame(Type uiContextType) => UIManager.IsContextTransitionSame(uiContextType);

    public virtual void DisplayChat(LineGroupChat group, Action? onDone) =>
        Enter<StoryUIContextChat, CharacterDisplayContextChat>(group, onDone);

    public virtual void InstantDisplayChat(LineGroupChat group) =>
        MakeInstantContextTransition<StoryUIContextChat, CharacterDisplayContextChat>(group);

    /// <summary>The view begins with the lines of the call when the reader has answered.</summary>
    public virtual void DisplayPhoneCall(LineGroupPhoneCall group) =>
        Enter<StoryUIContextPhoneCall, CharacterDisplayContextPhoneCall>(group, null);

    public virtual void InstantDisplayPhoneCall(LineGroupPhoneCall group) =>
        MakeInstantContextTransition<StoryUIContextPhoneCall, CharacterDisplayContextPhoneCall>(group);

    public virtual void DisplayComputerSearch(LineGroupComputerSearch group, Action? onDone) =>
        Enter<StoryUIContextComputerSearch, CharacterDisplayContextComputerSearch>(group, onDone);

    public virtual void InstantDisplayComputerSearch(LineGroupComputerSearch group) =>
        MakeInstantContextTransition<StoryUIContextComputerSearch, CharacterDisplayContextComputerSearch>(group);

    public virtual void DisplayTV(LineGroupTV group, Action? onDone) =>
        Enter<StoryUIContextTV, CharacterDisplayContextTV>(group, onDone);

    public virtual void InstantDisplayTV(LineGroupTV group) =>
        MakeInstantContextTransition<StoryUIContextTV, CharacterDisplayContextTV>(group);

    public virtual void DisplaySocialPlatform(LineGroupSocialPlatform group, Action? onDone) =>
        Enter<StoryUIContextSocialPlatform, CharacterDisplayContextSocialPlatform>(group, onDone);

    public virtual void InstantDisplaySocialPlatform(LineGroupSocialPlatform group) =>
        MakeInstantContextTransition<StoryUIContextSocialPlatform, CharacterDisplayContextSocialPlatform>(group);

    public virtual void DisplayLetter(LineGroupLetter group, Action? onDone) =>
        Enter<StoryUIContextLetter, CharacterDisplayContextLetter>(group, onDone);

    public virtual void InstantDisplayLetter(LineGroupLetter group) =>
        MakeInstantContextTransition<StoryUIContextLetter, CharacterDisplayContextLetter>(group);

    public virtual void EndLetter(Action? onDone) => Leave(onDone);

    public virtual void InstantEndLetter() => InstantLeave();

    public virtual void DisplayWriteLetter(LineGroupWriteLetter group, Action? onDone) =>
        Enter<StoryUIContextWriteLetter, CharacterDisplayContextWriteLetter>(group, onDone);

    public virtual void InstantDisplayWriteLetter(LineGroupWriteLetter group) =>
        MakeInstantContextTransition<StoryUIContextWriteLetter, CharacterDisplayContextWriteLetter>(group);

    public virtual void EndWriteLetter(Action? onDone) => Leave(onDone);

    public virtual void InstantEndWriteLetter() => InstantLeave();

    public virtual void DisplayArticle(LineGroupArticle group, Action? onDone) =>
        Enter<StoryUIContextArticle, CharacterDisplayContextArticle>(group, onDone);

    public virtual void InstantDisplayArticle(LineGroupArticle group) =>
        MakeInstantContextTransition<StoryUIContextArticle, CharacterDisplayContextArticle>(group);

    public virtual void EndArticle(Action? onDone) => Leave(onDone);

    public virtual void InstantEndArticle() => InstantLeave();

    /// <summary>Builds the scene of the call; the call itself decides when the presentation changes.</summary>
    public virtual void DisplayVideoCall(LineGroupVideoCall group) => UIManager.DisplayVideoCall(group);

    /// <summary>The lines of the call are in place when this returns; the view begins with the first when the reader has answered.</summary>
    public virtual void NormalDisplayVideoCall(LineGroupVideoCall group) =>
        MakeContextTransition<StoryUIContextVideoCall, CharacterDisplayContextVideoCall>(group);

    public virtual void InstantDisplayVideoCall(LineGroupVideoCall group) =>
        MakeInstantContextTransition<StoryUIContextVideoCall, CharacterDisplayContextVideoCall>(group);

    // Reset

    /// <summary>The reading is over, or begins anew: nothing of it goes on.</summary>
    public virtual void KillAllTweens()
    {
        reading = new object();
        if (UIManager.Alive())
            UIManager.StopAllRoutines();
        tweenRecorder.KillAllTweens();
        CamManager.KillAllTweens();
        // The move that would have opened the way for taps is gone.
        IsInDialogTween = false;
    }

    public virtual void ResetAll()
    {
        reading = new object();
        UIManager.ResetUI();
        CharManager.InstantHideAllCharacters();
        CamManager.Init();
    }

    public virtual void HideAllDisplay() => UIManager.CloseAllUI();

    public virtual void HideAllCharacters() => CharManager.InstantHideAllCharacters();

    public virtual void HideAllAnim() => EffectManager.RemoveAnimBackground(null);

    public virtual void HideAllCG() => EffectManager.StopCG();

    public virtual void HideAllEffect() => EffectManager.RemoveAllEffect();

    public virtual void HideVideoCall() => UIManager.HideVideoCall();

    public virtual void DestoryWriteLetter() => UIManager.InstantDestoryLetter();

    public virtual void ClearCharacterStorage() => CharManager.CharacterStorage.ClearAll();

    public virtual void MoveOutDialogue() => UIManager.CloseCurDialogue();

    public virtual void DisplayEndChapter(int endChapterIndex)
    {
        UIManager.ResetUI();
        UIManager.DisplayChapterCompleteView(endChapterIndex);
    }

    /// <summary>The present mode is over.</summary>
    public void DestroyContextComponents()
    {
        Object.Get<CharacterDisplayContextBase>()?.Destroy();
        Object.Get<StoryUIContextBase>()?.Destroy();
    }

    private void Enter<TUIContext, TCharContext>(LineComponent line, Action? onDone)
        where TUIContext : StoryUIContextBase, new()
        where TCharContext : CharacterDisplayContextBase, new() =>
        MakeContextTransitionToSpecial<TUIContext, TCharContext>(line).OnComplete(InThisReading(onDone));

    private void Leave(Action? onDone) => MakeContextTransitionToDefault().OnComplete(InThisReading(onDone));

    private void InstantLeave()
    {
        UIManager.ClearInteractables();
        MakeInstantContextTransitionToDefault();
    }

    private T Record<T>(T tween) where T : Tween
    {
        tweenRecorder.RecordTween(tween);
        return tween;
    }

    /// <summary>For what comes later: when the story has been left or begun anew by then, nothing happens.</summary>
    public Action InThisReading(Action? goOn)
    {
        var asked = reading;
        return () =>
        {
            if (reading == asked)
                goOn?.Invoke();
        };
    }

    /// <summary>For what only makes sense as long as the story stands where it stands now.</summary>
    private Action AtThisLine(Action goOn)
    {
        var line = Interpreter.CurLineComp;
        return InThisReading(() =>
        {
            if (Interpreter.CurLineComp == line)
                goOn();
        });
    }
}
