namespace Server.Models.Data;

[WireRecord]
public sealed class AppleData : ISocialData
{
    public string? AppleId;
    public string? FullName;
    public string? State;
    public string? Email;

    /// <summary>Base64.</summary>
    public string? IdentifyToken;

    /// <summary>Base64.</summary>
    public string? AuthorizationCode;
}
