namespace Server.Models.Data;

/// <summary>The name that the player gave to a character.</summary>
[WireRecord]
public sealed class CustomName
{
    public string? FirstName;
    public string? LastName;
}
