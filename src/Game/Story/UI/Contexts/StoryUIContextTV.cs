/// <summary>A broadcast. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextTV : StoryUIContextDefault
{
    public void ChangeChangeTVScene(string item, IReadOnlyList<TVCharacter> characters) { }
}
