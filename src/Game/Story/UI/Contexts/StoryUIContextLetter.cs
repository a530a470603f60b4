/// <summary>A letter that the reader gets.</summary>
public sealed class StoryUIContextLetter : StoryUIContextPage
{
    protected override string Template => "UILetterScroll";

    protected override string ReportName => "Letter";

    public void AddLetterLine(LineFullLine line) => AddLine(line);

    public void InstantAddLetterLine(string text) => InstantAddLine(text);

    public void EndLetter(Action onFinish) => onFinish();
}
