using Quorvel;

/// <summary>What the player wrote about stories and what became of it. Comments have no views yet: there is nothing to tell.</summary>
public sealed class PlayerCommentsManager : SimpleSingleton<PlayerCommentsManager>
{
    public int GetMyCommentNotDisplayCount() => 0;
}
