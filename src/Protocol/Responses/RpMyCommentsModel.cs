using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpMyCommentsModel : ResponseModelBase
{
    public List<CommentModel>? Comments;

    /// <summary>Ids of comments with something that the player has not seen.</summary>
    public List<string>? NewFlagComments;

    /// <summary>Ids of comments that the player likes.</summary>
    public List<string>? LikeComments;

    /// <summary>Ids of comments that the player dislikes.</summary>
    public List<string>? DislikeComments;
}
