/// <summary>A letter that grows while the reader watches. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextWriteLetter : StoryUIContextDefault
{
    /// <summary>Ends the line when its text is written.</summary>
    public void AddWriteLetter(LineLetterDialogue line) => line.EndExecute();

    public void InstantAddWriteLetter(LineLetterDialogue line) { }

    public void EndLetter(Action onFinish) => onFinish();

    public void InstantEndLetter(Action onFinish) => onFinish();
}
