/// <summary>A search on a computer. It has no screen of its own yet: speakers stand on stage.</summary>
public sealed class CharacterDisplayContextComputerSearch : CharacterDisplayContextDefault;
