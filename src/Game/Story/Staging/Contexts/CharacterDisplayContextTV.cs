/// <summary>A broadcast. It has no screen of its own yet: speakers stand on stage.</summary>
public sealed class CharacterDisplayContextTV : CharacterDisplayContextDefault;
