using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCommentsModel : ResponseModelBase
{
    public string? CommentId;
    public List<CommentModel>? Comments;

    /// <summary>Ids of comments that the player likes.</summary>
    public List<string>? LikeComments;

    /// <summary>Ids of comments that the player dislikes.</summary>
    public List<string>? DislikeComments;

    /// <summary>The comment itself, as it is now.</summary>
    public CommentModel? TopComment;
}
