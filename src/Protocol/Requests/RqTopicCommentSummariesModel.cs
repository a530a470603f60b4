namespace Server.Models.Request;

[WireRecord]
public sealed class RqTopicCommentSummariesModel : RequestModelBase
{
    /// <summary>Story codes.</summary>
    public List<string>? Topics;
}
