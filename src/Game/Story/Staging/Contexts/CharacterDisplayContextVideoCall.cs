/// <summary>A video call. Stages its speakers as plain reading does, until it gets a way of its own.</summary>
public sealed class CharacterDisplayContextVideoCall : CharacterDisplayContextDefault;
