/// <summary>A letter that the reader's character writes.</summary>
public sealed class StoryUIContextWriteLetter : StoryUIContextDefault
{
    private const string WRITE_LETTER = "UIWriteLetter", WRITE_LETTER_CHOICE = "UIWriteLetterChoiceView";

    private UIWriteLetterModern? _UIWriteLetter;
    private UILetterChoiceModern? _UILetterChoice;

    protected override UIDeviceView? Device => _UIWriteLetter;

    public override Tween OnEnter(LineComponent line)
    {
        OnInstantEnter(line);
        return new Sequence();
    }

    public override void OnInstantEnter(LineComponent line)
    {
        base.OnInstantEnter(line);
        LoadLetter();
    }

    public override Tween OnExit()
    {
        EndLetter(null);
        return base.OnExit();
    }

    public override void OnInstantExit()
    {
        base.OnInstantExit();
        InstantEndLetter(null);
    }

    public override void DisplayChoice(LineGroupChoice lgc)
    {
        if (_UIWriteLetter.Alive())
            _UIWriteLetter.WaitForChoice();
        if (lgc.ChoiceParamDict?.GetValueOrDefault(CommandConstants.TYPE) == CommandConstants.WRITE_LETTER)
            DisplayLetterChoice(lgc);
        else
            base.DisplayChoice(lgc);
    }

    /// <summary>The options are what the letter may say next.</summary>
    public void DisplayLetterChoice(LineGroupChoice lgc)
    {
        lineGroupChoice = lgc;
        if (!_UILetterChoice.Alive())
            _UILetterChoice = UIManager.LoadThemed<UILetterChoiceModern>(WRITE_LETTER_CHOICE, UIInteractable);
        if (_UILetterChoice is { } choice)
            choice.Init(lgc);
        else
            base.DisplayChoice(lgc);
    }

    /// <summary>Ends the line when the reader goes on.</summary>
    public void AddWriteLetter(LineLetterDialogue line)
    {
        if (!_UIWriteLetter.Alive())
        {
            line.EndExecute();
            return;
        }
        UIManager.ScreenBtn?.ToggleActive(false);
        CloseCurDialogue();
        _UIWriteLetter.AddWriteLetter(line, instant: false);
    }

    public void InstantAddWriteLetter(LineLetterDialogue line)
    {
        if (_UIWriteLetter.Alive())
            _UIWriteLetter.AddWriteLetter(line, instant: true);
    }

    public void EndLetter(Action? onFinish)
    {
        if (_UIWriteLetter.Alive() && _UIWriteLetter.Object.ActiveSelf)
            _UIWriteLetter.EndLetter(onFinish);
        else
            onFinish?.Invoke();
    }

    public void InstantEndLetter(Action? onFinish)
    {
        if (_UIWriteLetter.Alive())
            _UIWriteLetter.InstantEndLetter(onFinish);
        else
            onFinish?.Invoke();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_UILetterChoice.Alive())
            _UILetterChoice.Object.Destroy();
    }

    /// <summary>The one that was begun, or a new sheet.</summary>
    private void LoadLetter()
    {
        var path = ResourcesRoute.UIWidget(Theme.ToString()!, WRITE_LETTER);
        if (UIManager.GetViewCache(path)?.Get<UIWriteLetterModern>() is { } begun)
        {
            _UIWriteLetter = begun;
            begun.ReEnter();
            return;
        }
        _UIWriteLetter = UIManager.LoadThemed<UIWriteLetterModern>(WRITE_LETTER, StoryUIManager.StoryMiddleUISafeRoot);
        if (_UIWriteLetter is null)
            return;
        UIManager.AddViewCache(path, _UIWriteLetter.Object);
        _UIWriteLetter.InitView();
    }
}
