public enum DialogType { Default, VideoCall }

/// <summary>
/// How one presentation mode shows dialogue and choices. Lives on the display facade's object from one change of the mode to the next.
/// The sequences that it answers are placed into larger ones by the caller, and must go on after the context is gone.
/// </summary>
public abstract class StoryUIContextBase : Component
{
    protected LineGroupChoice? lineGroupChoice;
    protected LineDialogue? lineDialogue;
    protected LineDialogue? prevLineDialogue;

    protected static StoryUIManager UIManager => StoryDisplayManager.Instance.UIManager;

    protected static StoryTheme Theme => UIManager.Theme;

    /// <summary>Null without a story screen, like the dialogue layer.</summary>
    protected static SceneObject? UIInteractable => UIStoryScene.UIInteractable;

    protected static SceneObject? UIDialogue => UIStoryScene.UIDialogue;

    /// <summary>What the mode is read on; null for modes without a device of their own.</summary>
    protected virtual UIDeviceView? Device => null;

    /// <summary>Every new picture puts away all that shows. With the next line the device is there again.</summary>
    public void TakeOutDevice()
    {
        if (Device is { } device && device.Alive())
            device.Object.SetActive(true);
    }

    /// <param name="line">The block that opens the mode; an empty dialogue line for plain reading.</param>
    public abstract Tween OnEnter(LineComponent line);

    public abstract Tween OnExit();

    /// <summary>The same at once, when a reopened chapter is rebuilt.</summary>
    public abstract void OnInstantEnter(LineComponent line);

    public abstract void OnInstantExit();

    public virtual DialogType GetDialogType() => DialogType.Default;

    /// <summary>Who shows the line ends it when the reader has read it (<see cref="ScriptInterpreter.EndDialog"/>).</summary>
    public virtual void DisplayDialogue(LineDialogue ld) => lineDialogue = ld;

    /// <summary>For modes whose dialogue is still on screen when a chapter is reopened.</summary>
    public virtual void InstantDisplayDialogue(LineDialogue ld) => lineDialogue = ld;

    public virtual void DisplayChoice(LineGroupChoice lgc) => lineGroupChoice = lgc;

    public virtual void DisplayItemChoiceAction(LineItemDisplay lid) { }

    /// <summary>A line comes up: closes the open box if that box can't show the line.</summary>
    public virtual void CheckCloseCurrentDialogue(LineDialogue ld) { }

    public virtual void CloseCurDialogue() { }

    /// <summary>Forgets what was said before, too.</summary>
    public virtual void ResetDialogFlow() { }

    /// <summary>Null in modes without boxes.</summary>
    public virtual UIDialogBox? GetDialogBox(LineDialogue ld) => null;
}
