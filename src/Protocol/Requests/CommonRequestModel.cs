using Server.Models.Data;

namespace Server.Models.Request;

/// <summary>Who asks, from which device and with which version of game and content.</summary>
[WireRecord]
public sealed class CommonRequestModel
{
    /// <summary>The session's token; null until a reply brings one.</summary>
    public string? Token;

    public DeviceInfo? Device;
    public Data.Version? AppVersion;

    /// <summary>The version of the content in use.</summary>
    public int ResVersion;

    public string? ApplicationId;
    public EChannel Channel;

    /// <summary>Always 0; peers expect the member.</summary>
    public long LatestLoginTime;

    public int VersionCode;

    /// <summary>Always null; peers expect the member.</summary>
    public string? VersionTrack;

    public string? CountryCode;

    /// <summary>The romances that the player prefers.</summary>
    public EPairing Pairing;

    /// <summary>The text that <see cref="AppVersion"/> was read from.</summary>
    public string? VersionString;
}
