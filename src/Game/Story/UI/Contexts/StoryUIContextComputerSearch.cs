/// <summary>A search on a computer. What is typed there has a view of its own; the rest is read as usual.</summary>
public sealed class StoryUIContextComputerSearch : StoryUIContextDialogue
{
    protected override string ReportName => "ComputerSearch";
}
