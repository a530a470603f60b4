/// <summary>A feed of posts: nobody stands on stage.</summary>
public sealed class CharacterDisplayContextSocialPlatform : CharacterDisplayContextBase;
