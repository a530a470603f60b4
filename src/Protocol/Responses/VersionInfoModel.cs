namespace Server.Models.Response;

/// <summary>Where the game finds its server and its content.</summary>
[WireRecord]
public sealed class VersionInfoModel
{
    public GameServerInfoModel? GameServer;
    public AssetUrlsInfoModel? AssetUrls;
}
