namespace Server.Models.Response;

[WireRecord]
public sealed class NewbieRecommendStoryModel
{
    public string? Code;
}
