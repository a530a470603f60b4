/// <summary>A text over the scene. Ends the line when it has been read, and the line that removes it when it is gone.</summary>
public abstract class UITitleMessageText : StoryAnimBase
{
    public abstract void Init(LineSearchText line);

    /// <returns>False when it is closed already.</returns>
    public abstract bool TryClose();
}
