/// <summary>The invisible button over the whole story screen. Holds the one action that a tap anywhere runs.</summary>
public sealed class UIScreenBtn : Component
{
    private Action? action;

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
    public void ToggleActive(bool active) => Enabled = active;
}
