using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqCommentReactionModel : RequestModelBase
{
    public string? CommentId;

    /// <summary>None takes the reaction back.</summary>
    public ECommentReaction Reaction;
}
