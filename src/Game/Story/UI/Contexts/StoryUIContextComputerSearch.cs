/// <summary>A search on a computer. Has no view yet: its dialogue shows as in plain reading.</summary>
public sealed class StoryUIContextComputerSearch : StoryUIContextDialogue;
