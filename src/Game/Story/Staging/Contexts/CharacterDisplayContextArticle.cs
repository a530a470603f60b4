/// <summary>An article: nobody stands on stage.</summary>
public sealed class CharacterDisplayContextArticle : CharacterDisplayContextBase;
