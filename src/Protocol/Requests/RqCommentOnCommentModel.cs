namespace Server.Models.Request;

[WireRecord]
public sealed class RqCommentOnCommentModel : RequestModelBase
{
    /// <summary>The comment replied to.</summary>
    public string? CommentId;

    public string? Comment;

    /// <summary>The player has finished the comment's story.</summary>
    public bool DoneReading;

    public bool IsVIP;
}
