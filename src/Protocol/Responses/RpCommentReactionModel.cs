using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCommentReactionModel : ResponseModelBase
{
    public string? CommentId;
    public ECommentReaction Reaction;
}
