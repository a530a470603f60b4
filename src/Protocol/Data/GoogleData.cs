namespace Server.Models.Data;

[WireRecord]
public sealed class GoogleData : ISocialData
{
    public string? GoogleId;
    public string? DisplayName;
    public string? ImageUrl;
    public string? FamilyName;
    public string? GivenName;
    public string? Email;
    public string? AuthCode;
    public string? IdToken;
}
