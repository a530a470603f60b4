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

    public void OnClickConfirmYes() => Answer(isYes: true);

    public void OnClickConfirmNo() => Answer(isYes: false);

    public void EnableAllChoiceButton() => YesNoBtnsSetEnabled(true);

    public void DisableAllChoiceButton() => YesNoBtnsSetEnabled(false);

    public void YesNoBtnsSetEnabled(bool isEnabled) => btnYes.Button.Interactable = btnNo.Button.Interactable = isEnabled;

    protected void Ask(LineGroupQuestion question)
    {
        AskAnew();
        Open();
        DisableAllChoiceButton();
        if (question.PromptLine is { } prompt)
            StoryUtility.SetTextLocalization(InfoText, prompt.GetDialogue());
        // Answers may need no question, and the template's own is of another story.
        InfoText.Object.Parent!.SetActive(question.PromptLine is not null);
        InitConfirmBtns(question);
        ShieldAnswers();
        RecordTween(new Sequence().AppendInterval(preButtonMoveInDelay).AppendCallback(() =>
        {
            btnYes.PlayMoveInAnimation(0);
            if (question.NoOption is not null)
                btnNo.PlayMoveInAnimation(NoBtnInTime);
        }).AppendInterval(NoBtnInTime).AppendCallback(() =>
        {
            EnableAllChoiceButton();
            ShowAllAnswers();
        }));
    }

    /// <summary>At the tap: the buttons are still leaving.</summary>
    protected virtual void OnAnswer(bool isYes) { }

    /// <summary>The buttons have left: the answer counts.</summary>
    protected virtual void ConfirmYesCallBack() => lineGroupConfirm.Answer(isYes: true);

    protected virtual void ConfirmNoCallBack() => lineGroupConfirm.Answer(isYes: false);

    protected override void OnCreate()
    {
        btnYes.Object.SetActive(false);
        btnNo.Object.SetActive(false);
    }

    private void InitConfirmBtns(LineGroupQuestion question)
    {
        InitButton(btnYes, question.YesOption, OnClickConfirmYes);
        InitButton(btnNo, question.NoOption, OnClickConfirmNo);
        Layout.RebuildNow(Object);
        var height = MathF.Max(btnYes.MeasureHeight(), btnNo.MeasureHeight());
        foreach (var container in buttonContainers)
            container.Get<LayoutElement>()!.PreferredHeight = height;
    }

    private static void InitButton(UIChoiceBtnModern button, LineOption? option, Action onClick)
    {
        if (option is null)
            return;
        button.Init(option);
        button.SetButtonAction(onClick);
    }

    private void Answer(bool isYes)
    {
        if (!TakeAnswer())
            return;
        DisableAllChoiceButton();
        var (chosen, other) = isYes ? (btnYes, btnNo) : (btnNo, btnYes);
        var outDelay = buttonPressWaitTime + buttonMoveOutTime + lastBtnPreDelay;
        chosen.PlayButtonPressAnimation();
        // They stand side by side: sliding out, the right one would go over the left one.
        other.PlayFadeOutAnimation(buttonPressWaitTime);
        chosen.PlayFadeOutAnimation(outDelay);
        RecordTween(new Sequence().AppendInterval(outDelay + outChosenButtonTime).AppendCallback(() =>
        {
            if (isYes)
                ConfirmYesCallBack();
            else
                ConfirmNoCallBack();
            Close();
        }));
        OnAnswer(isYes);
    }
}
