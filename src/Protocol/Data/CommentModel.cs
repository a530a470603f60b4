namespace Server.Models.Data;

/// <summary>A comment on a story, or a reply to one.</summary>
[WireRecord]
public sealed class CommentModel
{
    public string? ID;

    /// <summary>A story code.</summary>
    public string? Topic;

    public long UserId;
    public string? UserName;

    /// <summary>A number as text.</summary>
    public string? Avatar;

    /// <summary>0 = on the story itself.</summary>
    public int Depth;

    /// <summary>For a reply, the comment that heads its thread.</summary>
    public string? BelongTo;

    /// <summary>For a reply, the comment that it answers.</summary>
    public string? ReplyTo;

    public string? Comment;
    public long LikeAmount;
    public long DislikeAmount;
    public long CommentAmount;

    /// <summary>Unix milliseconds.</summary>
    public long CreateTime;

    public long LastReadTime;

    /// <summary>The author had finished the story.</summary>
    public bool DoneReading;

    public bool IsVIP;
    public string? ReplyToName;

    /// <summary>A number as text.</summary>
    public string? AvatarFrame;

    public long RLikeAmount;
    public long RDislikeAmount;
    public long RCommentAmount;
    public long FLikeAmount;
    public long FDislikeAmount;
    public long FCommentAmount;
    public ECommentStatus Status;
    public bool IsDeleted;
}

public enum ECommentStatus
{
    InReview,
    Passed,
    Blocked,
}
