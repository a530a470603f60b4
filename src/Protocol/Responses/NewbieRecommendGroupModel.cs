namespace Server.Models.Response;

[WireRecord]
public sealed class NewbieRecommendGroupModel
{
    /// <summary>A taste that a new player can pick.</summary>
    public string? NewbieTag;

    public List<NewbieRecommendStoryModel>? Stories;
}
