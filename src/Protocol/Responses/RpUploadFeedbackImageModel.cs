namespace Server.Models.Response;

[WireRecord]
public sealed class RpUploadFeedbackImageModel : ResponseModelBase
{
    public string? Url;

    /// <summary>For the next upload; empty to keep the current one.</summary>
    public string? Token;
}
