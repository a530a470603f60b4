/// <summary>How the story screen looks while a letter is written.</summary>
public sealed class StoryUIContextWriteLetter : Component;
