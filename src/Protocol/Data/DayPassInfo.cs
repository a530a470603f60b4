namespace Server.Models.Data;

/// <summary>A time during which one story's chapters need no tickets.</summary>
[WireRecord]
public sealed class DayPassInfo
{
    /// <summary>A story code.</summary>
    public string? Code;

    /// <summary>Unix seconds.</summary>
    public long StartTime;

    /// <summary>Seconds.</summary>
    public long Duration;

    public bool IsFree;
}
