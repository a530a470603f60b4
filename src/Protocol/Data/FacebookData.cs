namespace Server.Models.Data;

[WireRecord]
public sealed class FacebookData : ISocialData
{
    public string? FacebookId;
    public string? Nickname;
    public string? Avatar;
    public string? Email;
    public string? AccessToken;
    public string? AuthToken;

    /// <summary>Of the latest login.</summary>
    public string? FacebookAppId;
}
