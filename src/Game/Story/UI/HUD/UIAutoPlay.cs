/// <summary>Play and pause, while the story reads itself.</summary>
public abstract class UIAutoPlay : StoryAnimBase
{
    /// <summary>Opens it, too.</summary>
    public virtual void Init(LineGroupAutoPlay group) { }
}
