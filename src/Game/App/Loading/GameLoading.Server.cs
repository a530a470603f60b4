using System.Collections;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;
using Quorvel.UserData;

namespace Quorvel.Loading;

// What the game server and the content host know. Until they are connected, the player is the one of this device and the content what came
// with the program.
public sealed partial class GameLoading
{
    /// <summary>The player of a device that has never reached a server.</summary>
    private const int LocalUserId = 1;

    private const int WelcomeDiamonds = 30, WelcomeTickets = 5;

    private IEnumerator FetchServerBaseInfo()
    {
        GameConfigManager.Instance.InitializeBaseInfo(PackagedCatalogue.Read());
        yield return Next(ELoadingStatus.FetchServerBaseInfo);
    }

    private IEnumerator SyncUserData()
    {
        TimeUtil.SetupStartPoint(DateTime.UtcNow);
        var player = PlayerDataManager.Instance;
        // The game may start anew while it runs: what was not saved yet would be lost.
        if (player.IsValid())
            player.SaveLocal();
        var isKnown = player.LoadLocalPlayerData(LocalUserId, out var local);
        var stored = player.GetLocalPlayerModel(local);
        var identity = new SimplePlayerModel
        {
            UserId = LocalUserId,
            AssetModule = isKnown ? stored.AssetModule : new AssetModule { Diamond = WelcomeDiamonds, Ticket = WelcomeTickets },
            SocialModule = stored.SocialModule,
        };
        player.Init(isKnown ? player.SyncLocalPlayerData(local, identity) : player.InitLocalPlayerData(local, identity));
        player.ClearStoryDetailStatus();
        yield return Next(ELoadingStatus.SyncUserData);
    }

    private IEnumerator FetchPlayerBaseInfo() => Next(ELoadingStatus.FetchPlayerBaseInfo);

    private IEnumerator FetchStoryDetails() => Next(ELoadingStatus.FetchStoryDetails);

    private IEnumerator FetchResourceManifest() => Next(ELoadingStatus.FetchResourceManifest);

    private IEnumerator CheckBaseAssetManifest() => Next(ELoadingStatus.CheckBaseAssetManifest);

    private IEnumerator CheckPeripheralAssetManifest() => Next(ELoadingStatus.CheckPeripheralAssetManifest);

    private IEnumerator CheckCardAssetManifest() => Next(ELoadingStatus.CheckCardAssetManifest);

    private IEnumerator CheckAurivoxAudioManifest() => Next(ELoadingStatus.CheckAurivoxAudioManifest);

    private IEnumerator CleanAssetCache() => Next(ELoadingStatus.CleanAssetCache);

    private IEnumerator DownloadAssets() => Next(ELoadingStatus.DownloadAssets);
}
