namespace Server.Models.Request;

/// <summary>The next page of a story's comments, most liked first.</summary>
[WireRecord]
public sealed class RqTopicHotCommentsModel : RequestModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    /// <summary>Of the last comment shown; -1 for the first page.</summary>
    public long LikeAmount;

    /// <summary>Of the last comment shown; 0 for the first page.</summary>
    public long CreateTime;
}
