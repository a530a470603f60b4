/// <summary>A telephone call. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextPhoneCall : CharacterDisplayContextDefault;
