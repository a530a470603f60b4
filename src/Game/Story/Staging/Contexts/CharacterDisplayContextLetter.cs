/// <summary>A letter that the reader gets: nobody stands on stage.</summary>
public sealed class CharacterDisplayContextLetter : CharacterDisplayContextBase;
