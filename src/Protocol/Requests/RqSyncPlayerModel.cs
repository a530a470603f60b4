using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Uploads what changed on the device.</summary>
[WireRecord]
public sealed class RqSyncPlayerModel : RequestModelBase
{
    /// <summary>Null when only stories changed.</summary>
    public SimplePlayerModel? Player;

    /// <summary>By story code, each an encoded <see cref="DetailStoryData"/>.</summary>
    public Dictionary<string, byte[]>? StoryDetails;
}
