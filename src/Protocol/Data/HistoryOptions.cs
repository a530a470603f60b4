namespace Server.Models.Data;

[WireRecord]
public sealed class HistoryOptions
{
    /// <summary>The latest choice is the last one.</summary>
    public List<HistoryOptionAction> Options = [];
}
