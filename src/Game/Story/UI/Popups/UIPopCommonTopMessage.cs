/// <summary>A short message at the top of the screen.</summary>
public abstract class UIPopCommonTopMessage : StoryAnimBase
{
    /// <param name="text">A text id.</param>
    /// <param name="key">A name in the text that stands for <paramref name="param"/>.</param>
    public abstract void Init(string text, string key, string param);
}
