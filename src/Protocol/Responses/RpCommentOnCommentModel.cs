using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpCommentOnCommentModel : ResponseModelBase
{
    /// <summary>The comment replied to.</summary>
    public string? CommentId;

    /// <summary>As the server stored it.</summary>
    public CommentModel? Comment;

    /// <summary>Ids of comments that the player likes.</summary>
    public List<string>? LikeComments;

    /// <summary>Ids of comments that the player dislikes.</summary>
    public List<string>? DislikeComments;
}
