namespace Server.Models.Response;

[WireRecord]
public sealed class AssetUrlsInfoModel
{
    public AssetUrlGroupInfoModel? Main;
    public AssetUrlGroupInfoModel? Fallback;

    /// <summary>Failed downloads before the other group takes over; 0 = never.</summary>
    public int FallbackRetryTimes;
}
