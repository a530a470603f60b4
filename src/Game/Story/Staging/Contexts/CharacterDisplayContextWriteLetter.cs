/// <summary>A letter that grows while the reader watches. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextWriteLetter : CharacterDisplayContextDefault;
