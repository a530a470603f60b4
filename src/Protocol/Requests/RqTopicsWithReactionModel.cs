using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Asks for the stories that the player has this reaction to.</summary>
[WireRecord]
public sealed class RqTopicsWithReactionModel : RequestModelBase
{
    public ECommentReaction Reaction;
}
