namespace Server.Models.Request;

/// <summary>Counts a story as opened.</summary>
[WireRecord]
public sealed class RqPVAnalyticsUploadModel : RequestModelBase
{
    public string? Code;
    public int Chapter;
}
