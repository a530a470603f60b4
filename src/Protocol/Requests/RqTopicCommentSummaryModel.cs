namespace Server.Models.Request;

/// <summary>One story's summary; the game asks by <see cref="RqTopicCommentSummariesModel"/> instead.</summary>
[WireRecord]
public sealed class RqTopicCommentSummaryModel : RequestModelBase
{
    /// <summary>A story code.</summary>
    public string? Topic;
}
