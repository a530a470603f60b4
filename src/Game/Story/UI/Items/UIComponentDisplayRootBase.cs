/// <summary>The panel whose parts the reader operates.</summary>
public abstract class UIComponentDisplayRootBase : StoryAnimBase
{
    public abstract void Init(LineGroupComponentDisplay group);

    /// <returns>False when no part can show it: the story goes on.</returns>
    public abstract bool ShowChoice(LineGroupComponentChoice group);
}
