/// <summary>A search on a computer. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextComputerSearch : CharacterDisplayContextDefault;
