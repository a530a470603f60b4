namespace Server.Models.Data;

/// <summary>The choices of one reading of a chapter.</summary>
[WireRecord]
public sealed class History
{
    /// <summary>By choice tag.</summary>
    public Dictionary<string, HistoryOptions> HistoryOptionsDic = [];
}
