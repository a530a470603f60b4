/// <summary>An article. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextArticle : StoryUIContextDialogue
{
    /// <summary>Ends the line when its text stands in the article.</summary>
    public void AddArticleLine(LineFullLine line) => line.EndExecute();

    public void InstantAddArticleLine(string text) { }

    public void EndArticle(Action onFinish) => onFinish();
}
