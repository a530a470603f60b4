/// <summary>An article in a newspaper or on the web: its lines come one by one, and it shows when all are there.</summary>
public sealed class StoryUIContextArticle : StoryUIContextPage
{
    protected override string Template => "UIArticlePage";

    protected override string ReportName => "Article";

    public void AddArticleLine(LineFullLine line) => AddLine(line);

    public void InstantAddArticleLine(string text) => InstantAddLine(text);

    public void EndArticle(Action onFinish) => onFinish();
}
