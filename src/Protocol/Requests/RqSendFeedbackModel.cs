namespace Server.Models.Request;

[WireRecord]
public sealed class RqSendFeedbackModel : RequestModelBase
{
    /// <summary>0 before the login.</summary>
    public long UserId;

    /// <summary>The name of the feedback type.</summary>
    public string? Topic;

    /// <summary>"V", the platform's level and a line feed go before the player's text.</summary>
    public string? Content;

    public string? EmailAddress;

    /// <summary>All payments of the player, in cents.</summary>
    public long PaymentAmount;

    /// <summary>Addresses of the uploaded files.</summary>
    public List<string>? Attachments;
}
