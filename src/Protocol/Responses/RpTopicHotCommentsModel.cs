using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpTopicHotCommentsModel : ResponseModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    public List<CommentModel>? Comments;

    /// <summary>Ids of comments that the player likes.</summary>
    public List<string>? LikeComments;

    /// <summary>Ids of comments that the player dislikes.</summary>
    public List<string>? DislikeComments;
}
