using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqTopicReactionModel : RequestModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    /// <summary>None takes the like back.</summary>
    public ECommentReaction Reaction;
}
