/// <summary>A broadcast. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextTV : CharacterDisplayContextDefault;
