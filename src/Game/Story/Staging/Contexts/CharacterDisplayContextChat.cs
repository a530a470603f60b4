/// <summary>A chat on a telephone. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextChat : CharacterDisplayContextDefault;
