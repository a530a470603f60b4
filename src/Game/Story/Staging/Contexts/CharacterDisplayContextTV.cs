/// <summary>A broadcast. Nobody stands on stage yet.</summary>
public sealed class CharacterDisplayContextTV : CharacterDisplayContextBase;
