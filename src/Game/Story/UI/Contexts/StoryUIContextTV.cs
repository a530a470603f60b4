/// <summary>A broadcast. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextTV : StoryUIContextDialogue
{
    public void ChangeChangeTVScene(string item, IReadOnlyList<TVCharacter> characters) { }
}
