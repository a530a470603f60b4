/// <summary>Asks for a name.</summary>
public abstract class UINameInput : StoryAnimBase
{
    /// <param name="onExit">Gets the name when the view has closed.</param>
    public abstract void InitView(LineNameInput line, Action<string> onExit);
}
