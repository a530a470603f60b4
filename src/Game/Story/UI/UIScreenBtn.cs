using Quorvel;

/// <summary>The invisible button over the whole story screen. Holds the one action that a tap anywhere runs.</summary>
public sealed class UIScreenBtn : Component
{
    private Button button = null!;
    private Image image = null!;
    private Action? action;

    /// <summary>A tap anywhere takes the story on.</summary>
    public bool IsWaiting => action is not null && button.Enabled && Object.ActiveInHierarchy;

    /// <summary>Replaces the action before.</summary>
    public void Register(Action newAction) => action = newAction;

    public void Unregister() => action = null;

    /// <summary>A tap ends the current line.</summary>
    public void RegisterEndExecute()
    {
        Register(static () => StoryDirector.Instance.ScriptInterpreter.EndExecute());
        ToggleActive(true);
    }

    /// <summary>While it is off, taps reach what lies below.</summary>
    public void ToggleActive(bool active) => button.Enabled = image.TakesPointer = active;

    public void OpenScreenBtn() => Object.SetActive(true);

    public void CloseScreenBtn() => Object.SetActive(false);

    protected override void OnCreate()
    {
        (button, image) = (Get<Button>()!, Get<Image>()!);
        button.Clicked.AddListener(OnClick);
    }

    private void OnClick()
    {
        if (action is not { } tapped)
            return;
        TamberEventManager.Raise(new ClickScreenEvent());
        tapped();
    }
}
