namespace Server.Models.Data;

[WireRecord]
public sealed class GenderChoice
{
    /// <summary>The character.</summary>
    public string? Name;

    /// <summary>"M" or "F".</summary>
    public string? Gender;
}
