/// <summary>A letter that the reader gets. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextLetter : StoryUIContextDialogue
{
    /// <summary>Ends the line when its text stands in the letter.</summary>
    public void AddLetterLine(LineFullLine line) => line.EndExecute();

    public void InstantAddLetterLine(string text) { }

    public void EndLetter(Action onFinish) => onFinish();
}
