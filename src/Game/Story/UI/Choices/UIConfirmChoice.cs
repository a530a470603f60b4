using Quorvel.UI;

/// <summary>A question with two answers, which come in one after the other and count from when both are there.</summary>
public abstract class UIConfirmChoice : UIMainChoiceBase
{
    [Field] protected UIChoiceBtnModern btnYes = null!;
    [Field] protected UIChoiceBtnModern btnNo = null!;
    [Field] private UITextLocalization InfoText = null!;

    /// <summary>Between the two answers, in seconds.</summary>
    [Field] private float inAnimInterval = 0.2f;

    /// <summary>Null where the question isn't one of a confirmation.</summary>
    protected LineGroupConfirm lineGroupConfirm = null!;

    private float NoBtnInTime => buttonMoveInTime + inAnimInterval;

    /// <summary>The answer goes to the block, whose run it ends.</summary>
    public virtual void InitConfirmChoice(LineGroupConfirm group)
    {
        lineGroupConfirm = group;
        Ask(group);
    }

    public override void Close()
    {
        base.Close();
        PostClose();
    }

    /// <summary>The next question gets a view of its own: it may come up inside this call.</summary>
    public override void PostClose()
    {
        _tweenRecorder.KillAllTweens();
        Object.SetActive(false);
        Object.Destroy();
        StoryDirector.Instance.ScriptInterpreter.EndExecute();
    }

    protected void Ask(LineGroupQuestion question)
    {
        AskAnew();
        Open();
        SetAnswersInteractable(false);
        if (question.PromptLine is { } prompt)
            StoryUtility.SetTextLocalization(InfoText, prompt.GetDialogue());
        InitButton(btnYes, question.YesOption, isYes: true);
        InitButton(btnNo, question.NoOption, isYes: false);
        Layout.RebuildNow(Object);
        var height = MathF.Max(btnYes.MeasureHeight(), btnNo.MeasureHeight());
        foreach (var container in buttonContainers)
            container.Get<LayoutElement>()!.PreferredHeight = height;
        RecordTween(new Sequence().AppendInterval(preButtonMoveInDelay).AppendCallback(() =>
        {
            btnYes.PlayMoveInAnimation(0);
            if (question.NoOption is not null)
                btnNo.PlayMoveInAnimation(NoBtnInTime);
        }).AppendInterval(NoBtnInTime).AppendCallback(() => SetAnswersInteractable(true)));
    }

    /// <summary>At the tap: the buttons are still leaving.</summary>
    protected virtual void OnAnswer(bool isYes) { }

    /// <summary>The buttons have left: the answer counts.</summary>
    protected abstract void Record(bool isYes);

    protected override void OnCreate()
    {
        btnYes.Object.SetActive(false);
        btnNo.Object.SetActive(false);
    }

    private void InitButton(UIChoiceBtnModern button, LineOption? option, bool isYes)
    {
        if (option is null)
            return;
        button.Init(option);
        button.SetButtonAction(() => Answer(isYes));
    }

    private void Answer(bool isYes)
    {
        if (!TakeAnswer())
            return;
        AurivoxAudioManager.Instance.PostUISfxPlay("UI_BtnConfirm");
        SetAnswersInteractable(false);
        var (chosen, other) = isYes ? (btnYes, btnNo) : (btnNo, btnYes);
        var outDelay = buttonPressWaitTime + buttonMoveOutTime + lastBtnPreDelay;
        chosen.PlayButtonPressAnimation();
        other.PlaySlideOutAnimation(buttonPressWaitTime);
        chosen.PlayFadeOutAnimation(outDelay);
        RecordTween(new Sequence().AppendInterval(outDelay + outChosenButtonTime).AppendCallback(() =>
        {
            Record(isYes);
            Close();
        }));
        OnAnswer(isYes);
    }

    private void SetAnswersInteractable(bool value) => btnYes.Button.Interactable = btnNo.Button.Interactable = value;
}
