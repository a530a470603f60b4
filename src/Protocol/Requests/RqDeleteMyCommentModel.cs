/*
 * Asks to delete the player's own comment that CommentId names.
 */
namespace Server.Models.Request;

[WireRecord]
public sealed class RqDeleteMyCommentModel : RequestModelBase
{
    public string? CommentId;
}
