using System.Collections;
using Quorvel;

// Dialogue, choices and questions. Who shows a question hands the answer to the block that asked.
public partial class StoryDisplayManager
{
    /// <summary>The box opens while the speaker comes in. When a closer shot waits, the box opens after that shot. The box ends the line.</summary>
    public virtual void DisplayDialogue(LineDialogue line)
    {
        tweenRecorder.Clear();
        UIManager.CheckCloseCurrentDialogue(line);
        var shots = Interpreter.CacheLineManager;
        shots.Refresh();
        var (hasPostAction, postDelay) = (shots.HasPostAction, shots.GetPostLineDuration());
        var modelZoom = CamManager.CurrentCharacterModelZoom;

        var dispatch = AtThisLine(() => SafeDispatchDialogue(line, hasPostAction));
        var sequence = new Sequence();
        sequence.InsertCallback(UIManager.GetDialogStartDelay(), dispatch);
        sequence.Insert(0, CharManager.DOInitDialogue(line, modelZoom));
        sequence.OnComplete(AtThisLine(() =>
        {
            shots.DOPostLineAction();
            if (hasPostAction)
                tweenRecorder.DODelay(postDelay, AtThisLine(() => SafeDispatchDialogue(line, hasPostAction: false)));
        }));
        Record(sequence);
    }

    public virtual void InstantDisplayDialogue(LineDialogue line)
    {
        UIManager.InstantDisplayDialogue(line);
        CharManager.InstantDisplayDialogue(line);
    }

    /// <summary>The cameras stand as they did when somebody had spoken on this side.</summary>
    public virtual void InstantTurn(CameraMoveDirection side) => CamManager.DOSwitchCharMove(side, 0);

    public virtual void ClearDialogue(LineClearDialogue line, Action? onDone)
    {
        UIManager.CloseCurDialogue();
        new Sequence().Append(CharManager.DOMoveOutCurChar()).OnComplete(InThisReading(onDone));
    }

    public virtual void Delay(LineDelay line, Action? onDone) => tweenRecorder.DODelay(line.Duration, InThisReading(onDone));

    /// <param name="time">Seconds of game time.</param>
    public IEnumerator DelayGame(float time, Action action)
    {
        yield return Wait.Seconds(time);
        action();
    }

    public virtual void MoveOutCurChar()
    {
        ClearStage(null);
        UIManager.CloseCurDialogue();
    }

    public Tween PlaySwitchCharacterCameraAnimation(LineDialogue line, float time) => CamManager.DOSwitchCharacterCameraAnimation(line, time);

    public Tween PlayCenterCameraAnimation(float time) => CamManager.DOCenterCameraAnimation(time);

    public virtual void DisplayChoice(LineGroupChoice group)
    {
        UIManager.CloseCurDialogue();
        var show = AtThisLine(() => ShowChoice(group));
        if (NeedsEmptyStage(group))
        {
            ClearStage(show);
            return;
        }
        tweenRecorder.Clear();
        Record(new Sequence().Append(StagePrompt(group)).OnComplete(show));
    }

    public virtual void InstantDisplayChoice(LineGroupChoice group)
    {
        UIManager.CloseCurDialogue();
        if (NeedsEmptyStage(group))
            CharManager.ClearStage();
        else
            StagePrompt(group);
        ShowChoice(group);
    }

    public virtual void DisplayConfirm(LineGroupConfirm group)
    {
        switch (group.Belonging)
        {
            case LineType.GroupNameInput:
                UIManager.DisplayNameInputConfirm(group);
                break;
            case LineType.GroupLookChoice:
                CharManager.DisplayCharacter(group.CharName);
                CamManager.DoCharZoom(ZoomSettings.Current.GetScalingData(ZoomType.ConfirmLook));
                UIManager.DisplayConfirmChoice(group);
                break;
        }
    }

    /// <param name="onNamed">Gets the name that the reader entered.</param>
    public virtual void DisplayNameInput(LineNameInput line, Action<string> onNamed)
    {
        MakeRoomForQuestion();
        UIManager.DisplayNameInput(line, onNamed);
    }

    public virtual void DisplayNameInputGroup(LineGroupNameInput group)
    {
        MakeRoomForQuestion();
        UIManager.DisplayNameInputGroup(group);
    }

    public virtual void InstantDisplayNameInputGroup(LineGroupNameInput group) => DisplayNameInputGroup(group);

    /// <summary>Asks for one part of the name. The line ends when it is entered.</summary>
    public virtual void ChangeNameInputGroupPart(NameInputPart part) => UIManager.ChangeNameInputGroupPart(part);

    public virtual void EndNameInputGroup(Action action, bool shouldRestart, string charName)
    {
        tweenRecorder.Clear();
        action();
    }

    public virtual bool InstantEndNameInputGroup(Action action, bool shouldRestart)
    {
        action();
        return true;
    }

    public virtual void DisplayGenderChoice(LineGroupGenderChoice group)
    {
        MakeRoomForQuestion();
        UIManager.DisplayGenderChoice(group);
    }

    public virtual void DisplayAutoPlay(LineGroupAutoPlay group) => UIManager.DisplayAutoPlay(group);

    public virtual void CloseAutoPlay(LineGroupAutoPlay group) => UIManager.CloseAutoPlay(group);

    public virtual void DisplayComponentDisplay(LineGroupComponentDisplay group)
    {
        if (group.IsAway)
        {
            // Whoever speaks stays.
            UIManager.DisplayComponentDisplay(group);
            return;
        }
        UIManager.CloseCurDialogue();
        ClearStage(() => UIManager.DisplayComponentDisplay(group));
    }

    /// <summary>A module of the panel ends the line.</summary>
    public virtual void WaitForComponentDisplay(LineEmpty line) { }

    public virtual void DisplayComponentClose() => UIManager.DisplayComponentClose();

    /// <summary>A line whose box fails is reported; the next tap ends it.</summary>
    public void SafeDispatchDialogue(LineDialogue line, bool hasPostAction)
    {
        try
        {
            if (hasPostAction)
                UIManager.CloseCurDialogue();
            else
                UIManager.DisplayDialogue(line);
        }
        catch (Exception fault)
        {
            CrashlyticsUtility.LogHandledException(
                $"[DlgDispatch] line={line.TextLineCount} speaker={line.IDName} mode={line.TalkingMode} hasPostAction={hasPostAction}", fault);
            if (UIManager.ScreenBtn.Alive())
                UIManager.ScreenBtn.Register(() => Interpreter.EndDialog(line));
            else
                Interpreter.EndDialog(line);
        }
    }

    private static bool NeedsEmptyStage(LineGroupChoice group) => group.PromptLine is null || !group.IsAskedOnStage;

    private Tween StagePrompt(LineGroupChoice group) => CharManager.DOInitChoiceDialogue(group, CamManager.CurrentCharacterModelZoom);

    private void ShowChoice(LineGroupChoice group)
    {
        if (group is LineGroupComponentChoice components && !group.HasView)
            UIManager.DisplayComponentChoice(components);
        else
            UIManager.DisplayChoices(group);
    }

    private void MakeRoomForQuestion()
    {
        CharManager.ClearStage();
        UIManager.ResetDialogFlow();
    }

    /// <summary>The current character leaves, then whoever is still there.</summary>
    private void ClearStage(Action? onDone)
    {
        tweenRecorder.Clear();
        Record(StageClearing().OnComplete(InThisReading(onDone)));
    }

    private Sequence StageClearing() =>
        new Sequence().Append(CharManager.DOMoveOutCurChar()).AppendCallback(InThisReading(CharManager.ClearStage));
}
