using System.Runtime.CompilerServices;
using Quorvel;

/// <summary>
/// The one way in which a running story changes what is on screen. Each display has two forms: the plain one plays out in front of
/// the reader and runs its continuation at the end; the one named Instant gives the same end state at once, for a reopened chapter.
/// What isn't built yet shows nothing and runs its continuation at once, so that the story goes on. A chapter also plays without a
/// screen: put a derived class on an object before the story starts, and it is the <see cref="Singleton{T}.Instance"/>.
/// </summary>
public class StoryDisplayManager : Singleton<StoryDisplayManager>
{
    public StoryUIManager UIManager { get; protected set; } = null!;

    public CharacterDisplayManager CharManager { get; protected set; } = new();

    public CameraManager CamManager { get; protected set; } = new();

    /// <summary>A character moves for a dialogue line: a tap on a finished page waits.</summary>
    public bool IsInDialogTween { get; set; }

    /// <summary>Makes everything anew for a story scene.</summary>
    public virtual void Init()
    {
        AddUIManager();
        CharManager = new CharacterDisplayManager();
        CamManager = new CameraManager();
        UIManager.Init();
        IsInDialogTween = false;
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

    // Presentation modes

    /// <summary>Back to plain reading; ends when the old presentation has left.</summary>
    public virtual Tween MakeContextTransitionToDefault() => NotBuiltTween();

    public virtual void MakeInstantContextTransitionToDefault() => NotBuilt();

    /// <param name="uiContextType">The exact class of a presentation's UI context.</param>
    public virtual bool IsContextTransitionSame(Type uiContextType) => false;

    public virtual void DisplayChat(LineGroupChat group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayChat(LineGroupChat group) => NotBuilt();

    /// <summary>The view begins with the lines of the call when the reader has answered.</summary>
    public virtual void DisplayPhoneCall(LineGroupPhoneCall group) =>
        NotBuilt(() => StoryDirector.Instance.ScriptInterpreter.FeedLinesAndExecute(group.LineChildren));

    public virtual void InstantDisplayPhoneCall(LineGroupPhoneCall group) => NotBuilt();

    public virtual void DisplayComputerSearch(LineGroupComputerSearch group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayComputerSearch(LineGroupComputerSearch group) => NotBuilt();

    public virtual void DisplayTV(LineGroupTV group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayTV(LineGroupTV group) => NotBuilt();

    public virtual void DisplaySocialPlatform(LineGroupSocialPlatform group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplaySocialPlatform(LineGroupSocialPlatform group) => NotBuilt();

    public virtual void DisplayLetter(LineGroupLetter group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayLetter(LineGroupLetter group) => NotBuilt();

    public virtual void EndLetter(Action? onDone) => NotBuilt(onDone);

    public virtual void InstantEndLetter() => NotBuilt();

    public virtual void DisplayWriteLetter(LineGroupWriteLetter group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayWriteLetter(LineGroupWriteLetter group) => NotBuilt();

    public virtual void EndWriteLetter(Action? onDone) => NotBuilt(onDone);

    public virtual void InstantEndWriteLetter() => NotBuilt();

    public virtual void DisplayArticle(LineGroupArticle group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantDisplayArticle(LineGroupArticle group) => NotBuilt();

    public virtual void EndArticle(Action? onDone) => NotBuilt(onDone);

    public virtual void InstantEndArticle() => NotBuilt();

    /// <summary>Builds the scene of the call; the call itself decides when the presentation changes.</summary>
    public virtual void DisplayVideoCall(LineGroupVideoCall group) => NotBuilt();

    /// <summary>The lines of the call are in place when this returns; the view begins with the first when the reader has answered.</summary>
    public virtual void NormalDisplayVideoCall(LineGroupVideoCall group) => NotBuilt(StoryDirector.Instance.ScriptInterpreter.StartExecute);

    public virtual void InstantDisplayVideoCall(LineGroupVideoCall group) => NotBuilt();

    // Reset

    public virtual void KillAllTweens() { }

    public virtual void ResetAll() { }

    public virtual void HideAllDisplay() { }

    public virtual void HideAllCharacters() { }

    public virtual void HideAllAnim() { }

    public virtual void HideAllCG() { }

    public virtual void HideAllEffect() { }

    public virtual void HideVideoCall() { }

    public virtual void DestoryWriteLetter() { }

    public virtual void ClearCharacterStorage() { }

    public virtual void MoveOutDialogue() { }

    public virtual void DisplayEndChapter(int endChapterIndex) => NotBuilt();

    // Dialogue, choices and questions. Who shows a question hands the answer to the block that asked.

    /// <summary>The line ends when the reader has read it.</summary>
    public virtual void DisplayDialogue(LineDialogue line) => NotBuilt(() => StoryDirector.Instance.ScriptInterpreter.EndDialog(line));

    public virtual void InstantDisplayDialogue(LineDialogue line) => NotBuilt();

    public virtual void ClearDialogue(LineClearDialogue line, Action? onDone) => NotBuilt(onDone);

    public virtual void Delay(LineDelay line, Action? onDone) => NotBuilt(onDone);

    public virtual void MoveOutCurChar() => NotBuilt();

    public virtual void DisplayChoice(LineGroupChoice group) => NotBuilt(() => PickFirst(group));

    public virtual void InstantDisplayChoice(LineGroupChoice group) => NotBuilt();

    public virtual void DisplayConfirm(LineGroupConfirm group) => NotBuilt(() =>
    {
        group.Answer(isYes: true);
        group.EndExecute();
    });

    /// <param name="onNamed">Gets the name that the reader entered.</param>
    public virtual void DisplayNameInput(LineNameInput line, Action<string> onNamed) => NotBuilt(() => onNamed(line.DefaultName));

    public virtual void DisplayNameInputGroup(LineGroupNameInput group) => NotBuilt();

    public virtual void InstantDisplayNameInputGroup(LineGroupNameInput group) => NotBuilt();

    /// <summary>Asks for one part of the name. The line ends when it is entered.</summary>
    public virtual void ChangeNameInputGroupPart(NameInputPart part) =>
        NotBuilt(StoryDirector.Instance.ScriptInterpreter.EndExecute);

    public virtual void EndNameInputGroup(Action action, bool shouldRestart, string charName) => action();

    public virtual bool InstantEndNameInputGroup(Action action, bool shouldRestart)
    {
        action();
        return true;
    }

    public virtual void DisplayGenderChoice(LineGroupGenderChoice group) => NotBuilt(() =>
    {
        group.Answer(isFirst: true);
        group.EndExecute();
    });

    public virtual void DisplayAutoPlay(LineGroupAutoPlay group) => NotBuilt();

    public virtual void CloseAutoPlay(LineGroupAutoPlay group) => NotBuilt();

    public virtual void DisplayComponentDisplay(LineGroupComponentDisplay group) => NotBuilt();

    /// <summary>A module of the panel ends the line. So does this, when no panel is open.</summary>
    public virtual void WaitForComponentDisplay(LineEmpty line) => NotBuilt(line.EndExecute);

    public virtual void DisplayComponentClose() => NotBuilt();

    // Cameras

    public virtual void DOModelZoom(LineModelZoom line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantModelZoom(LineModelZoom line) => NotBuilt();

    public virtual void DoModelZoomImmediately(ModelZoom zoomSize, ModelZoomType zoomType) => NotBuilt();

    public virtual void DOCameraMove(LineCameraMove line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantCameraMove(LineCameraMove line) => NotBuilt();

    public virtual void DOCameraZoom(LineCameraZoom line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantCameraZoom(LineCameraZoom line) => NotBuilt();

    // Backgrounds

    /// <summary>Empty before the first.</summary>
    public virtual string CurSceneName => "";

    public virtual void RefreshBG(LineScene line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantRefreshBG(LineScene line) => NotBuilt();

    public virtual void ChangeSceneAnim(LineChangeSceneAnim line) => NotBuilt();

    public virtual void ChangeTVScene(LineChangeTVScene line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantChangeTVScene(LineChangeTVScene line) => NotBuilt();

    // Effects, clips and animated backgrounds

    public virtual void DOClearAllDisplay(Action? onDone) => NotBuilt(onDone);

    public virtual void AddScreenEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void AddFrontCharScreenEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void AddSceneEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantAddScreenEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantAddFrontCharScreenEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantAddSceneEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    /// <summary>Held back until the character comes on stage.</summary>
    public virtual void AddCharacterEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void RemoveEffect(LineEffect line, Action? onDone) => NotBuilt(onDone);

    public virtual void ChangeFXAnim(LineChangeFxAnim line) => NotBuilt();

    /// <summary>Raises <see cref="CGEndEvent"/> when the story may go on.</summary>
    public virtual void PlayCG(LinePlayCG line) => NotBuilt(static () => TamberEventManager.Raise(new CGEndEvent()));

    public virtual void AddAnimBackground(LineGroupAnim group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantAddAnimBackground(LineGroupAnim group) => NotBuilt();

    public virtual void RemoveAnimBackground(Action? onDone) => NotBuilt(onDone);

    public virtual void PlayAnimState(LinePlayAnimState line, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantPlayAnimState(LinePlayAnimState line) => NotBuilt();

    // Characters and what they wear

    public virtual void ChangeDefaultEmotion(LineChangeDefaultEmotion line) => NotBuilt();

    public virtual void InstantChangeDefaultEmotion(LineChangeDefaultEmotion line) => NotBuilt();

    public virtual bool IsCharacterWearing(string clothes) => CharManager.IsWearing(clothes);

    /// <summary>The line ends when the reader has seen it.</summary>
    public virtual void DisplayShowAppearance(LineShowAppearance line) => NotBuilt(line.EndExecute);

    public virtual void InstantShowAppearance(LineShowAppearance line) => NotBuilt();

    public virtual void CloseShowAppearance() => NotBuilt();

    public virtual void EndShowAppearance(LineGroupShowAppearance group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantEndShowAppearance(LineGroupShowAppearance group) => NotBuilt();

    public virtual void InitLookChoice(LineGroupLookChoice group, Action? onDone) => NotBuilt(onDone);

    public virtual void InstantInitLookChoice(LineGroupLookChoice group) => NotBuilt();

    /// <summary>The pick comes back as <see cref="ConfirmAppearanceChoiceEvent"/>.</summary>
    public virtual void DisplayAppearanceChoice(LineGroupAppearanceChoice group) =>
        NotBuilt(static () => TamberEventManager.Raise(new ConfirmAppearanceChoiceEvent(0)));

    public virtual void InstantDisplayAppearanceChoice(LineGroupAppearanceChoice group) => NotBuilt();

    public virtual void EndAppearanceChoice() => NotBuilt();

    public virtual void EndLookChoice(Action? action, bool shouldRestart, string charName) => NotBuilt(action);

    public virtual bool InstantEndLookChoice(Action? action, bool shouldRestart)
    {
        action?.Invoke();
        return true;
    }

    // Telephones, feeds and letters

    public virtual void ChangePhoneCallType(LineChangePhoneCallType line) => NotBuilt();

    public virtual void ChangeChatType(LineChangeChatType line) => NotBuilt();

    /// <summary>The line ends when the reader has seen the picture.</summary>
    public virtual void DisplayChatImage(LineSendImage line) => NotBuilt(line.EndExecute);

    public virtual void InstantDisplayChatImage(LineSendImage line) => NotBuilt();

    /// <summary>The line ends when its text is written.</summary>
    public virtual void DisplayWriteLetterDialogue(LineLetterDialogue line) => NotBuilt(line.EndExecute);

    /// <summary>The line ends at the next tap.</summary>
    public virtual void DisplayComment(LineAddComment line) => NotBuilt(line.EndExecute);

    public virtual void InstantDisplayComment(LineAddComment line) => NotBuilt();

    /// <summary>The line ends at the next tap.</summary>
    public virtual void DisplayTweet(LineAddTweet line) => NotBuilt(line.EndExecute);

    public virtual void InstantDisplayTweet(LineAddTweet line) => NotBuilt();

    private static void PickFirst(LineGroupChoice group)
    {
        group.Pick(group.Options.FindIndex(group.IsOpen));
        StoryDirector.Instance.ScriptInterpreter.EndExecute();
    }

    private static void NotBuilt(Action? goOn = null, [CallerMemberName] string operation = "")
    {
        LogUtil.Debug($"[StoryDisplayManager] {operation} shows nothing yet.");
        goOn?.Invoke();
    }

    private static Sequence NotBuiltTween([CallerMemberName] string operation = "")
    {
        LogUtil.Debug($"[StoryDisplayManager] {operation} shows nothing yet.");
        return new Sequence();
    }
}
