using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpTopicReactionModel : ResponseModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    public ECommentReaction Reaction;
}
