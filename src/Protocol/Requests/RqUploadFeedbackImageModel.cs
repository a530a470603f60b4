namespace Server.Models.Request;

/// <summary>One file of a feedback, a screenshot or a log package.</summary>
[WireRecord]
public sealed class RqUploadFeedbackImageModel : RequestModelBase
{
    /// <summary>From the ticket, then from each upload's reply.</summary>
    public string? Token;

    public string? ImageBase64;
}
