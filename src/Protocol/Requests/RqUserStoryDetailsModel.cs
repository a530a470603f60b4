namespace Server.Models.Request;

/// <summary>Asks for the progress documents of these stories.</summary>
[WireRecord]
public sealed class RqUserStoryDetailsModel : RequestModelBase
{
    public List<string>? Codes;
}
