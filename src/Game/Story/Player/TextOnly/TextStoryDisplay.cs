/*
 * Runs a story without drawing it and leaves a readable transcript behind. Write, Say and Ask do
 * the recording, and what should follow a step runs in the same call, so nothing is animated or
 * waited for. Overrides that receive or supply no continuation, as many Instant ones do, only
 * record. The length of Transcript is also the brake: once it reaches LeaveAfter, a Write with a
 * continuation, a played dialogue or a question neither records nor goes on, and the story stands
 * still. Pick, LeaveAfter and Worn are set from outside, and Worn also grows as appearance choices
 * are answered.
 */
using System.Runtime.CompilerServices;
using Quorvel;

/// <summary>
/// Plays a chapter without a screen: what would be shown becomes a line of <see cref="Transcript"/>, questions are answered by
/// <see cref="Pick"/>, and everything is over at once. Add it to an object before the story starts.
/// </summary>
public class TextStoryDisplay : StoryDisplayManager
{
    /// <summary>
    /// Its count is what LeaveAfter is measured against, so adding or removing lines from outside
    /// moves the point where the story stops.
    /// </summary>
    public List<string> Transcript { get; } = [];

    /// <summary>Answers a question with the index of one of its open options. Unless set, the first.</summary>
    public Func<string, IReadOnlyList<LineOption>, int> Pick { get; set; } = static (_, _) => 0;

    /// <summary>The reader closes the story at the first thing to wait for after so many lines of the transcript.</summary>
    public int LeaveAfter { get; set; } = int.MaxValue;

    /// <summary>Clothes that somebody in the story wears.</summary>
    public HashSet<string> Worn { get; } = [];

    /// <summary>
    /// Set by DisplayNameInputGroup and read by ChangeNameInputGroupPart, which must therefore come
    /// second; without a group it fails on null.
    /// </summary>
    private LineGroupNameInput? nameInput;

    /// <summary>
    /// With LeaveAfter at 3, this turns true as soon as the third line is in. It is asked before a
    /// step, not during it, so one step may carry the transcript past the limit.
    /// </summary>
    private bool HasLeft => Transcript.Count >= LeaveAfter;

    public override bool HasScreen => false;

    public override void Init() => AddUIManager();

    public override void AddUIManager()
    {
        // Init and AddUIManager may both be called: a view manager that is still alive is kept, so
        // a second one is not added.
        if (!UIManager.Alive())
            UIManager = Object.Add<TextStoryUI>();
    }

    public override Tween MakeContextTransitionToDefault()
    {
        Write();
        return new Sequence();
    }

    public override void DisplayChat(LineGroupChat group, Action? onDone) => Write($"{group.ChatTarget} {group.ChatID}", onDone);

    public override void InstantDisplayChat(LineGroupChat group) => Write($"{group.ChatTarget} {group.ChatID}");

    /// <summary>
    /// The call's own lines are fed to the interpreter only after the call is recorded, and not at
    /// all once the reader has left. The instant form records the call and feeds nothing.
    /// </summary>
    public override void DisplayPhoneCall(LineGroupPhoneCall group) => Write(group.Name, () => Interpreter.FeedLinesAndExecute(group.LineChildren));

    public override void InstantDisplayPhoneCall(LineGroupPhoneCall group) => Write(group.Name);

    public override void DisplayComputerSearch(LineGroupComputerSearch group, Action? onDone) => Write(group.UserID, onDone);

    public override void InstantDisplayComputerSearch(LineGroupComputerSearch group) => Write(group.UserID);

    public override void DisplayTV(LineGroupTV group, Action? onDone) => Write(group.Scene, onDone);

    public override void InstantDisplayTV(LineGroupTV group) => Write(group.Scene);

    public override void DisplaySocialPlatform(LineGroupSocialPlatform group, Action? onDone) => Write(group.SocialPlatformID, onDone);

    public override void InstantDisplaySocialPlatform(LineGroupSocialPlatform group) => Write(group.SocialPlatformID);

    /// <summary>
    /// The empty text is there only to reach the overload that takes a continuation; the entry
    /// reads "[DisplayLetter]".
    /// </summary>
    public override void DisplayLetter(LineGroupLetter group, Action? onDone) => Write("", onDone);

    public override void InstantDisplayLetter(LineGroupLetter group) => Write();

    public override void EndLetter(Action? onDone) => Write("", onDone);

    public override void DisplayWriteLetter(LineGroupWriteLetter group, Action? onDone) => Write("", onDone);

    public override void InstantDisplayWriteLetter(LineGroupWriteLetter group) => Write();

    public override void DisplayArticle(LineGroupArticle group, Action? onDone) => Write("", onDone);

    public override void InstantDisplayArticle(LineGroupArticle group) => Write();

    public override void EndArticle(Action? onDone) => Write("", onDone);

    /// <summary>There are no pictures to put together.</summary>
    public override void DisplayVideoCall(LineGroupVideoCall group) { }

    public override void HideVideoCall() { }

    /// <summary>
    /// This is the method that records the call and starts its lines; DisplayVideoCall leaves no
    /// trace.
    /// </summary>
    public override void NormalDisplayVideoCall(LineGroupVideoCall group) => Write(group.GetTheOtherName(), Interpreter.StartExecute);

    public override void InstantDisplayVideoCall(LineGroupVideoCall group) => Write(group.GetTheOtherName());

    public override void DisplayEndChapter(int endChapterIndex) => Write(endChapterIndex.ToString());

    public override void DisplayDialogue(LineDialogue line)
    {
        // Returning before EndDialog is what stops the story: the interpreter is not told that the
        // line is over.
        if (HasLeft)
            return;
        Say(line);
        Interpreter.EndDialog(line);
    }

    public override void InstantTurn(CameraMoveDirection side) { }

    /// <summary>
    /// Has nothing to continue, so it is recorded even beyond LeaveAfter.
    /// </summary>
    public override void InstantDisplayDialogue(LineDialogue line) => Say(line);

    public override void ClearDialogue(LineClearDialogue line, Action? onDone) => Write("", onDone);

    public override void Delay(LineDelay line, Action? onDone) => Write(line, onDone);

    public override void DisplayChoice(LineGroupChoice group)
    {
        // Views ask which prices are gone: a writer's slip there shall be told, too.
        group.Options.ForEach(static option => ANTLRUtility.HasMetFreeCondition(option));
        // Pick sees only the open options and its answer counts within them. With A closed and B
        // and C open, 0 means B.
        Ask(group.Tag, group.PromptLine, group.Options.FindAll(group.IsOpen), picked =>
        {
            // Translates back to the position among all options, closed ones included: B from the
            // example above is 1 here. The choice must be stored before the interpreter moves on,
            // since later conditions may depend on it.
            group.Pick(group.Options.IndexOf(picked));
            Interpreter.EndExecute();
        });
    }

    public override void DisplayConfirm(LineGroupConfirm group) =>
        Ask(group.Tag, group.PromptLine, OptionsOf(group.YesOption, group.NoOption), picked =>
        {
            // OptionsOf leaves out a missing option, so the answer is told by comparing with
            // YesOption and not by index: with only a No option, index 0 still answers false.
            group.Answer(picked == group.YesOption);
            group.EndExecute();
        });

    public override void DisplayGenderChoice(LineGroupGenderChoice group) =>
        Ask(group.Tag, group.PromptLine, OptionsOf(group.YesOption, group.NoOption), picked =>
        {
            group.Answer(picked == group.YesOption);
            group.EndExecute();
        });

    public override void DisplayAppearanceChoice(LineGroupAppearanceChoice group)
    {
        // Hidden options are dropped, unless that would leave none: then all are offered, because
        // Ask needs at least one to pick from.
        var visible = group.Options.FindAll(option => !ANTLRUtility.HasMetHideCondition(option));
        Ask(group.Tag, null, visible.Count > 0 ? visible : group.Options, picked =>
        {
            StoryDirector.Instance.SaveChoice(group.Tag, picked.ChoiceLetter!);
            // An option without a file changes nothing in Worn. Clothes picked earlier stay in the
            // set, so a later choice adds to them and does not replace them.
            if (picked.FileName is { } file)
                Worn.Add(file);
            // A pet's look is also kept as an attribute under the character's name, with an empty
            // text when the option has no file.
            if (group.LookPart == CharacterRuntimeConstants.Pet)
                StoryDirector.Instance.SDM.SetAttribute(group.CharName, picked.FileName ?? "");
            // The story is told of the answer by this event and not by a call to EndExecute. The
            // index counts all options, hidden ones too, so it can differ from the one that Pick
            // returned.
            TamberEventManager.Raise(new ConfirmAppearanceChoiceEvent(group.Options.IndexOf(picked)));
        });
    }

    /// <summary>
    /// Worn is one set for the whole cast: a piece of clothing counts as worn whoever put it on.
    /// </summary>
    public override bool IsCharacterWearing(string clothes) => Worn.Contains(clothes);

    /// <summary>
    /// The default name is handed over as the continuation, so after the reader has left nobody is
    /// named.
    /// </summary>
    public override void DisplayNameInput(LineNameInput line, Action<string> onNamed) => Write(line, () => onNamed(StoryUtility.TextOf(line.DefaultName)));

    /// <summary>
    /// Only remembers the group. Nothing is recorded until ChangeNameInputGroupPart asks for a part
    /// of the name.
    /// </summary>
    public override void DisplayNameInputGroup(LineGroupNameInput group) => nameInput = group;

    /// <summary>The name that is proposed is taken.</summary>
    public override void ChangeNameInputGroupPart(NameInputPart part)
    {
        var names = StoryDirector.Instance.SDM;
        // Any part other than FirstName is treated as the last name. A missing setting or default
        // gives an empty text to TextOf.
        if (part == NameInputPart.FirstName)
            names.SetFirstNameCustom(nameInput!.CharName, StoryUtility.TextOf(nameInput._FirstNameSetting?._defaultName ?? ""));
        else
            names.SetLastNameCustom(nameInput!.CharName, StoryUtility.TextOf(nameInput._LastNameSetting?._defaultName ?? ""));
        // The name is stored before this call looks at the limit, so it is set even when the story
        // stops here.
        Write(part.ToString(), Interpreter.EndExecute);
    }

    public override void DisplayAutoPlay(LineGroupAutoPlay group) => Write();

    public override void CloseAutoPlay(LineGroupAutoPlay group) => Write();

    public override void DisplayComponentDisplay(LineGroupComponentDisplay group) => Write();

    /// <summary>
    /// Goes on at once, with no entry in the transcript and no look at LeaveAfter.
    /// </summary>
    public override void WaitForComponentDisplay(LineEmpty line) => line.EndExecute();

    public override void DisplayComponentClose() => Write();

    public override void DOModelZoom(LineModelZoom line, Action? onDone) => Write(line, onDone);

    public override void InstantModelZoom(LineModelZoom line) => Write(line);

    public override void DOCameraMove(LineCameraMove line, Action? onDone) => Write(line, onDone);

    public override void InstantCameraMove(LineCameraMove line) => Write(line);

    public override void DOCameraZoom(LineCameraZoom line, Action? onDone) => Write(line, onDone);

    public override void InstantCameraZoom(LineCameraZoom line) => Write(line);

    public override void RefreshBG(LineScene line, Action? onDone) => Write(line.SceneName, onDone);

    public override void InstantRefreshBG(LineScene line) => Write(line.SceneName);

    public override void ChangeSceneAnim(LineChangeSceneAnim line) => Write(line);

    public override void InstantChangeSceneAnim(LineChangeSceneAnim line) => Write(line);

    public override void ChangeTVScene(LineChangeTVScene line, Action? onDone) => Write(line, onDone);

    public override void InstantChangeTVScene(LineChangeTVScene line) => Write(line);

    public override void AddScreenEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void AddFrontCharScreenEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void AddSceneEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    /// <summary>
    /// Unlike the instant forms without a callback, the three for effects obey LeaveAfter whenever
    /// onDone is given.
    /// </summary>
    public override void InstantAddScreenEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void InstantAddFrontCharScreenEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void InstantAddSceneEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void AddCharacterEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void RemoveEffect(LineEffect line, Action? onDone) => Write(line, onDone);

    public override void ChangeFXAnim(LineChangeFxAnim line) => Write(line);

    /// <summary>
    /// The end of the picture is announced by an event, raised as soon as the line is recorded; the
    /// line itself is not ended here.
    /// </summary>
    public override void PlayCG(LinePlayCG line) => Write(line, static () => TamberEventManager.Raise(new CGEndEvent()));

    public override void AddAnimBackground(LineGroupAnim group, Action? onDone) => Write(group.Filename, onDone);

    public override void InstantAddAnimBackground(LineGroupAnim group) => Write(group.Filename);

    public override void RemoveAnimBackground(Action? onDone) => Write("", onDone);

    public override void PlayAnimState(LinePlayAnimState line, Action? onDone) => Write(line, onDone);

    public override void InstantPlayAnimState(LinePlayAnimState line) => Write(line);

    public override void DisplayShowAppearance(LineShowAppearance line) => Write(line, line.EndExecute);

    public override void InstantShowAppearance(LineShowAppearance line) => Write(line);

    public override void EndShowAppearance(LineGroupShowAppearance group, Action? onDone) => Write(group.CharName, onDone);

    public override void InitLookChoice(LineGroupLookChoice group, Action? onDone) => Write(group.CharName, onDone);

    public override void EndLookChoice(Action? action, bool shouldRestart, string charName) => Write(charName, action);

    public override void ChangePhoneCallType(LineChangePhoneCallType line) => Write(line);

    public override void ChangeChatType(LineChangeChatType line) => Write(line);

    public override void DisplayChatImage(LineSendImage line) => Write(line, line.EndExecute);

    public override void InstantDisplayChatImage(LineSendImage line) => Write(line);

    public override void DisplayWriteLetterDialogue(LineLetterDialogue line) => Write(line, line.EndExecute);

    public override void DisplayComment(LineAddComment line) => Write($"{line._characterName}: {line.GetDialogue()}", line.EndExecute);

    public override void InstantDisplayComment(LineAddComment line) => Write($"{line._characterName}: {line.GetDialogue()}");

    public override void DisplayTweet(LineAddTweet line) => Write($"{line._characterName}: {line.GetDialogue()}", line.EndExecute);

    public override void InstantDisplayTweet(LineAddTweet line) => Write($"{line._characterName}: {line.GetDialogue()}");

    /// <summary>"[RefreshBG room]": what is shown, named by the operation that shows it.</summary>
    internal void Write(string what = "", Action? goOn = null, [CallerMemberName] string operation = "")
    {
        // Only a step with a continuation can stop the story. One without is still recorded after
        // the limit, so instant steps do not vanish from the transcript.
        if (goOn is not null && HasLeft)
            return;
        // Trim removes the blank that an empty text would leave before the bracket.
        Transcript.Add($"[{$"{operation} {what}".Trim()}]");
        // Comes after the entry is added, because the continuation may write lines of its own and
        // the transcript must keep the order of the story.
        goOn?.Invoke();
    }

    /// <summary>
    /// Hands the caller's name on explicitly; otherwise the inner call would fill in "Write" as the
    /// operation.
    /// </summary>
    internal void Write(Line line, Action? goOn = null, [CallerMemberName] string operation = "") => Write(line.ToString(), goOn, operation);

    /// <summary>
    /// OfType skips null, so a group with one button gives a list of one. Yes comes first and is
    /// thus the default answer when both exist.
    /// </summary>
    private static List<LineOption> OptionsOf(LineOption? yes, LineOption? no) => [.. new[] { yes, no }.OfType<LineOption>()];

    private void Say(LineDialogue line)
    {
        // The default emotion is left out: "Anna: Hello" against "Anna (Happy): Hello".
        var emotion = line.Emotion == CommandConstants.LOW_DEFAULT ? "" : $" ({line.Emotion})";
        Transcript.Add($"{ANTLRUtility.ReplaceDisplayName(line.DisplayName)}{emotion}: {line.GetDialogue()}");
    }

    /// <summary>
    /// The limit is checked once, before Pick is asked. With LeaveAfter at 5 and four lines
    /// written, a prompt with three options still goes in whole, making eight, and is answered; the
    /// next wait stops the story.
    /// </summary>
    private void Ask(string? tag, LineDialogue? prompt, IReadOnlyList<LineOption> options, Action<LineOption> onPicked)
    {
        if (HasLeft)
            return;
        if (prompt is not null)
            Say(prompt);
        // The index must lie within the list: an empty list or a wrong answer from Pick throws
        // here, after the prompt is already recorded.
        var picked = options[Pick(tag ?? "", options)];
        // All offered options are listed and the picked one is marked, as in "> B. Stay".
        foreach (var option in options)
            Transcript.Add($"{(option == picked ? ">" : " ")} {option.ChoiceLetter}. {option.GetDisplayText()}");
        onPicked(picked);
    }
}
