/// <summary>A search on a computer. Nobody stands on stage yet.</summary>
public sealed class CharacterDisplayContextComputerSearch : CharacterDisplayContextBase;
