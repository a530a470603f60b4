using Server.Models.Data;

namespace Server.Models.Response;

/// <summary>Three lists of one length: each place describes one story.</summary>
[WireRecord]
public sealed class RpUserStoryDetailsModel : ResponseModelBase
{
    public List<string>? Codes;

    /// <summary>Each an encoded <see cref="DetailStoryData"/>; null or empty when the server has none.</summary>
    public List<byte[]?>? StoryDetails;

    /// <summary>The server's copy replaces the one on the device.</summary>
    public List<bool>? OverrideByServerData;
}
