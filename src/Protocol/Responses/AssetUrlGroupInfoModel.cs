namespace Server.Models.Response;

/// <summary>Base addresses of one content host.</summary>
[WireRecord]
public sealed class AssetUrlGroupInfoModel
{
    public string? Config;
    public string? Res;
    public string? Audio;
}
