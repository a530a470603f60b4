namespace Server.Models.Response;

[WireRecord]
public sealed class RpTopicCommentSummariesModel : ResponseModelBase
{
    /// <summary>In any order; a story may be missing.</summary>
    public List<RpTopicCommentSummaryModel>? Summaries;
}
