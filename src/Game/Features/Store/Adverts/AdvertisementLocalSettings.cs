using Server.Models;

/// <summary>What the device remembers of adverts.</summary>
[WireRecord]
public sealed class AdvertisementLocalSettings
{
    /// <summary>Unix seconds; 0 = never.</summary>
    public long LastLobbyWatchTime;
}
