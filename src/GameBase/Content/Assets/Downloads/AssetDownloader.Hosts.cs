using Server.Models.Response;

namespace Quorvel.Assets;

/// <summary>Where content comes from: two groups of hosts, and the change from one to the other after repeated failures.</summary>
public sealed partial class AssetDownloader
{
    private static AssetUrlsInfoModel? _assetUrlsInfo;
    private static long _retryTimes;

    /// <summary>The host until the game server has named others; the server of this machine by default.</summary>
    public static string BuiltInHost { get; set; } = GameServerAddress.Usual;

    /// <summary>As the game server sent it.</summary>
    public static AssetUrlsInfoModel? AssetUrlsInfo
    {
        get => _assetUrlsInfo;
        set
        {
            _assetUrlsInfo = value;
            SimpleSingletons.Add(ForgetHosts);
        }
    }

    /// <summary>The second group is in use.</summary>
    public static bool IsStandbyCDN { get; set; }

    /// <summary>For reports.</summary>
    public static bool UseCDN => true;

    /// <summary>Of the list of regions.</summary>
    public static string ConfigUrl => Hosts.Config ?? "";

    /// <summary>Of bundles and their manifests.</summary>
    public static string ResUrl => Hosts.Res ?? "";

    /// <summary>Of sound banks and their manifest.</summary>
    public static string AudioUrl => Hosts.Audio ?? "";

    /// <summary>0: the hosts never change.</summary>
    public static long LimitedRetryTimes => AssetUrlsInfo?.FallbackRetryTimes ?? 0;

    /// <summary>Failures of all downloads and manifests since the last change; the limit changes the hosts. Main thread.</summary>
    public static long RetryTimes
    {
        get => _retryTimes;
        set
        {
            _retryTimes = value;
            SimpleSingletons.Add(ForgetHosts);
            if (LimitedRetryTimes == 0 || value < LimitedRetryTimes)
                return;
            _retryTimes = 0;
            IsStandbyCDN = !IsStandbyCDN;
            LogUtil.Warning($"SwitchCDN:{ConfigUrl}|{ResUrl}|{AudioUrl}");
            Upstairs.Game.ReportHostChange(ConfigUrl, ResUrl, AudioUrl);
        }
    }

    private static AssetUrlGroupInfoModel Hosts => (IsStandbyCDN ? AssetUrlsInfo?.Fallback : null) ?? AssetUrlsInfo?.Main ?? new AssetUrlGroupInfoModel
    {
        Config = BuiltInHost + "/channels/gp/config/release",
        Res = BuiltInHost + "/channels/gp/res",
        Audio = BuiltInHost + "/shared/audio",
    };

    private static void ForgetHosts()
    {
        _assetUrlsInfo = null;
        _retryTimes = 0;
        IsStandbyCDN = false;
    }
}
