/// <summary>Shows the options of a choice.</summary>
public abstract class UIMainChoiceBase : StoryAnimBase
{
    /// <summary>Opens it, too.</summary>
    public virtual void Init(LineGroupChoice lgc) { }
}
