namespace Server.Models.Data;

/// <summary>One opening of a story.</summary>
[WireRecord]
public sealed class PVAnalyticsModel
{
    public string? Id;
    public string? Code;
    public int Chapter;
    public long Timestamp;
    public long UserId;
}
