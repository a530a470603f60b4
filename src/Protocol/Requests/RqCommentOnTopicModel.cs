namespace Server.Models.Request;

[WireRecord]
public sealed class RqCommentOnTopicModel : RequestModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;

    public string? Comment;

    /// <summary>The player has finished the story.</summary>
    public bool DoneReading;

    public bool IsVIP;
}
