/// <summary>A chat on a telephone: nobody stands on stage.</summary>
public sealed class CharacterDisplayContextChat : CharacterDisplayContextBase;
