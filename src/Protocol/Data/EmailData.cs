namespace Server.Models.Data;

[WireRecord]
public sealed class EmailData : ISocialData
{
    /// <summary>Empty while no address is bound.</summary>
    public string? Email;

    public string? TempEmail;
    public string? VerifyCode;
    public long LastSendTime;
}
