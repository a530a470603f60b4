/// <summary>Plain reading: dialogue over the scene.</summary>
public class StoryUIContextDefault : StoryUIContextDialogue;
