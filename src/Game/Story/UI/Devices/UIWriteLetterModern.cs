using Quorvel;

/// <summary>Which part of a letter or an article a line belongs to.</summary>
public enum LetterPart { Title, Content, Signature }

/// <summary>
/// The sheet on which the reader's character writes. Paragraphs type themselves, a tap goes on. It is kept between the blocks of a letter,
/// until the letter is thrown away.
/// </summary>
public sealed class UIWriteLetterModern : UIDeviceView
{
    [Field] private UIDialogText TitleText = null!;

    /// <summary>Models of the labels: one for each line.</summary>
    [Field] private UIDialogText ContentText = null!, SignatureText = null!;

    /// <summary>The sheet, and its window.</summary>
    [Field] private SceneObject Content = null!;
    [Field] private ScrollView Viewport = null!;

    /// <summary>The hint.</summary>
    [Field] private SceneObject TapToContinue = null!;

    [Field] private Button NextButton = null!;

    /// <summary>Dimmed while a paragraph is typed, gone while others speak.</summary>
    [Field] private CanvasGroup BottomGroup = null!;

    [Field] private float OUT_TIME = 0.17f, BOTTOM_FADE_TIME = 0.2f, BOTTOM_FADE_VALUE = 0.5f;

    private UIDialogText? currentDialog;
    private bool isTyping;
    private Tween? bottomFade;

    /// <summary>Begins with what a silent replay passed of the letter, and forgets it.</summary>
    public void InitView()
    {
        isTyping = false;
        ToggleTapToContinue(false);
        ToggleButton(false);
        foreach (var model in (UIDialogText[])[TitleText, ContentText, SignatureText])
            model.Object.SetActive(false);
        RefreshUI();
        foreach (var line in WriteLetterManager.Instance.GetCacheLetter())
            AddWriteLetter(line, instant: true);
        WriteLetterManager.Instance.ClearCacheLetter();
    }

    /// <summary>However little has been written, the sheet fills its window.</summary>
    public void RefreshUI()
    {
        Layout.RebuildNow(Object.Box);
        Content.Get<LayoutElement>()!.MinHeight = Viewport.Box.Height;
    }

    /// <summary>The letter goes on where it stopped.</summary>
    public void ReEnter()
    {
        _tweenRecorder.KillAllTweens();
        anim?.Play("in");
    }

    /// <param name="instant">It was written before.</param>
    public void AddWriteLetter(LineLetterDialogue line, bool instant)
    {
        var part = GetLetterPart(line.WriteType);
        currentDialog = GetDialogText(part);
        currentDialog.Object.SetAsLastSibling();
        currentDialog.Object.SetActive(true);
        currentDialog.Init(StoryUtility.TextOf(line.LocalizableText));
        if (instant || part != LetterPart.Content)
            currentDialog.ShowTextImmediately(EndTypingText);
        else
        {
            isTyping = true;
            ToggleTapToContinue(false);
            FadeBottom(BOTTOM_FADE_VALUE);
            currentDialog.StartEffects(EndTypingText);
        }
        // The newest line stands at the lower edge.
        Layout.RebuildNow(Object.Box);
        Viewport.VerticalPosition = 0;
        // What was written before has been read: others may speak next.
        ToggleButton(!instant);
        if (!instant)
            WaitForTap(OnClickNext);
    }

    public static LetterPart GetLetterPart(string? text) => text switch
    {
        "Headline" => LetterPart.Title,
        "Signature" => LetterPart.Signature,
        _ => LetterPart.Content,
    };

    /// <summary>Shows the rest of the paragraph; when all is there, the story goes on.</summary>
    public void OnClickNext()
    {
        if (!NextButton.Interactable)
            return;
        TamberEventManager.Raise(new ClickScreenEvent());
        if (isTyping)
            SkipDialog();
        else
            NextExecute();
    }

    public void SkipDialog()
    {
        if (currentDialog is { State: DialogTextState.Typing })
            currentDialog.tmpTypeWriter.Skip(callsEnd: true);
    }

    public void NextExecute()
    {
        WaitForTap(null);
        ToggleButton(false);
        Interpreter.EndExecute();
    }

    /// <summary>The reader has to choose what is written next.</summary>
    public void WaitForChoice()
    {
        WaitForTap(null);
        ToggleButton(false);
        ToggleTapToContinue(false);
    }

    public void EndLetter(Action? finishAction)
    {
        WaitForTap(null);
        ToggleButton(false);
        anim?.Play("out");
        DODelay(OUT_TIME, () =>
        {
            PostClose();
            finishAction?.Invoke();
        });
    }

    public void InstantEndLetter(Action? finishAction)
    {
        PostClose();
        finishAction?.Invoke();
    }

    private UIDialogText GetDialogText(LetterPart part)
    {
        if (part == LetterPart.Title)
            return TitleText;
        return (part == LetterPart.Signature ? SignatureText : ContentText).Instantiate(Content);
    }

    private void EndTypingText()
    {
        isTyping = false;
        ToggleTapToContinue(true);
        FadeBottom(1);
    }

    private void ToggleButton(bool isActive)
    {
        NextButton.Interactable = isActive;
        if (!isActive)
            FadeBottom(0);
    }

    private void FadeBottom(float alpha)
    {
        bottomFade?.Kill();
        RecordTween(bottomFade = BottomGroup.FadeTo(alpha, BOTTOM_FADE_TIME));
    }

    private void ToggleTapToContinue(bool isActive) => TapToContinue.SetActive(isActive);
}
