namespace Server.Models.Data;

[WireRecord]
public sealed class TopChartItem
{
    public string? Code;

    /// <summary>Page views.</summary>
    public long PVValue;

    /// <summary>Added to the page views shown.</summary>
    public long BaseValue;
}
