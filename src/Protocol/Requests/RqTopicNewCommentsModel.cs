namespace Server.Models.Request;

/// <summary>The next page of a story's comments, newest first.</summary>
[WireRecord]
public sealed class RqTopicNewCommentsModel : RequestModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    /// <summary>Of the last comment shown; 0 for the first page.</summary>
    public long CreateTime;
}
