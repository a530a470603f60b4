namespace Server.Models.Data;

/// <summary>A story's place in a series.</summary>
[WireRecord]
public sealed class SeriesInfo
{
    public string? Id;

    /// <summary>Counts from 1.</summary>
    public int Order;

    /// <summary>The story before must be completed first.</summary>
    public bool CompletePrevious;

    /// <summary>Progress may take over data from the story before.</summary>
    public bool DataInherit;
}
