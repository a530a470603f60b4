namespace Server.Models.Response;

/// <summary>A reply of its own and an entry of <see cref="RpTopicCommentSummariesModel"/>.</summary>
[WireRecord]
public sealed class RpTopicCommentSummaryModel : ResponseModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    public long LikeAmount;
    public long CommentAmount;

    /// <summary>By this player.</summary>
    public bool IsLiked;
}
