using System.Collections;
using Quorvel.Assets;
using Quorvel.Beaconry;
using Quorvel.Scene;
using Quorvel.UI;
using Server.Models;

namespace Quorvel.Loading;

/// <summary>Brings the program from its start to the lobby.</summary>
public sealed partial class GameLoading : StepLoading<GameLoading, ELoadingStatus>
{
    public GameLoading() => Status = ELoadingStatus.None;

    /// <summary>Starts the loading. Once the player has logged in, the loading scene starts the server's part anew.</summary>
    public void Run()
    {
        ResourcesCache.Init();
        LogUtil.Information("[{0}] Run requested. currentStatus={1}", nameof(GameLoading), Status);
        if (Status == ELoadingStatus.None)
        {
            Status = ELoadingStatus.Begin;
            Start(LoadingEntry());
        }
        else if (Status > ELoadingStatus.SyncUserData && BaseOrvaneScene.CurrentScene.Alive() && BaseOrvaneScene.CurrentSceneType == ESceneType.Loading)
            ReLoading();
    }

    protected override (ELoadingStatus Status, Func<IEnumerator> Run)[] InitSteps() =>
    [
        (ELoadingStatus.LoadLocalAsset, LoadLocalAsset),
        (ELoadingStatus.FetchServerBaseInfo, FetchServerBaseInfo),
        (ELoadingStatus.WaitForSDK, WaitForSDK),
        (ELoadingStatus.SyncUserData, SyncUserData),
        (ELoadingStatus.FetchPlayerBaseInfo, FetchPlayerBaseInfo),
        (ELoadingStatus.FetchStoryDetails, FetchStoryDetails),
        (ELoadingStatus.FetchResourceManifest, FetchResourceManifest),
        (ELoadingStatus.CheckBaseAssetManifest, CheckBaseAssetManifest),
        (ELoadingStatus.CheckPeripheralAssetManifest, CheckPeripheralAssetManifest),
        (ELoadingStatus.CheckCardAssetManifest, CheckCardAssetManifest),
        (ELoadingStatus.CheckAurivoxAudioManifest, CheckAurivoxAudioManifest),
        (ELoadingStatus.CleanAssetCache, CleanAssetCache),
        (ELoadingStatus.DownloadAssets, DownloadAssets),
        (ELoadingStatus.LoadConfig, LoadConfig),
        (ELoadingStatus.InitIAP, InitIAP),
        (ELoadingStatus.InitTaskSystem, InitTaskSystem),
        (ELoadingStatus.PreLoad, PreLoad),
        (ELoadingStatus.WaitPopClose, WaitPopClose),
    ];

    protected override void Complete()
    {
        Status = ELoadingStatus.End;
        if (RuntimeIndicator.EnableIndicator && UIChiefDirector.Instance?.overlay is { EnableCheatBox: true } overlay)
            overlay.StartRoutine(overlay.InitCheatBox());
        AnalyticsUtility.StartLoadingEnd("");
        LogUtil.Information("[GameLoading] Loading completed.");
    }

    private void ReLoading()
    {
        LogUtil.Information("[{0}] Reloading from {1}.", nameof(GameLoading), ELoadingStatus.SyncUserData);
        // The session may have been lost on the way.
        Stop();
        AnalyticsData.ResetSession();
        Status = ELoadingStatus.WaitForSDK;
        Start(LoadingEntry());
    }

    private IEnumerator LoadingEntry()
    {
        LogUtil.Information($"[GameLoading] Loading started. appVersion={Build.VersionStr} network={NetworkUtility.Reachability}");
        MessagePackInitialize.Initialize(static line => LogUtil.Debug(line));
        RequestManager.Instance.Init();
        TalewispIntegration.SetClientId(DeviceUtil.FixedDeviceId);
        AnalyticsUtility.StartLoadingBegin();
        yield return Next(Status);
    }
}
