/// <summary>A search that types itself. Ends the line when it is closed.</summary>
public abstract class UIComputerSearch : StoryAnimBase
{
    public abstract void Init(LineSearchView line);
}
