/// <summary>Tells that one of the reader's attributes grew or shrank.</summary>
public abstract class UIAttributePopup : StoryAnimBase
{
    public abstract void Init(LineAttribute line);
}
