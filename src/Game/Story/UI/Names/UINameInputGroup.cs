/// <summary>Asks for first and last name, one after the other.</summary>
public abstract class UINameInputGroup : StoryAnimBase
{
    public abstract void InitView(LineGroupNameInput group);

    /// <summary>Turns to the page for this part. Ends the line when it is entered.</summary>
    public abstract void RefreshView(NameInputPart part);
}
