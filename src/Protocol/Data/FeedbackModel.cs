namespace Server.Models.Data;

/// <summary>A support ticket as the server keeps it.</summary>
[WireRecord]
public sealed class FeedbackModel
{
    public string? TicketId;
    public string? Topic;
    public string? DeviceId;
    public long UserId;
    public string? EmailAddress;
    public string? Content;
    public string? AppVersion;
    public EPlatform Platform;
    public List<string>? Attachments;

    /// <summary>Cents.</summary>
    public long PaymentAmount;

    public long CreateTime;
    public EFeedbackStatus TicketStatus;
    public bool HasNotifiedSupports;
}

public enum EFeedbackStatus
{
    Unresolved,
    Resolving,
    Resolved,
}
