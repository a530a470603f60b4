using System.Collections;
using Quorvel.Assets;
using Quorvel.Beaconry;
using Quorvel.Scene;
using Quorvel.UI;
using Server.Models;

namespace Quorvel.Loading;

/// <summary>
/// Brings the program from its start to the lobby, step by step. A step that fails stays where it is and offers to try again;
/// nothing before it runs twice.
/// </summary>
public sealed partial class GameLoading : Singleton<GameLoading>
{
    private static readonly Wait PauseBeforeRetry = Wait.RealSeconds(2);

    /// <summary>The routine that was started last.</summary>
    private Routine? loadingCoroutine;

    private Dictionary<ELoadingStatus, Func<IEnumerator>>? steps;

    public ELoadingStatus Status { get; private set; } = ELoadingStatus.None;

    /// <summary>Of the download step; 0…1.</summary>
    public float DownloadProgress { get; private set; }

    /// <summary>Starts the loading. Once it has ended, the loading scene starts the server's part anew.</summary>
    public void Run()
    {
        InitSteps();
        ResourcesCache.Init();
        LogUtil.Information("[{0}] Run requested. currentStatus={1}", nameof(GameLoading), Status);
        if (Status == ELoadingStatus.None)
        {
            Status = ELoadingStatus.Begin;
            loadingCoroutine = StartRoutine(LoadingEntry());
        }
        else if (Status == ELoadingStatus.End && BaseOrvaneScene.CurrentScene.Alive() && BaseOrvaneScene.CurrentSceneType == ESceneType.Loading)
            ReLoading();
    }

    public void Stop()
    {
        loadingCoroutine?.Stop();
        loadingCoroutine = null;
    }

    /// <summary>A fault that no step has foreseen would leave the player before a bar that never fills.</summary>
    protected override void OnUpdate()
    {
        if (loadingCoroutine is not { HasFailed: true } || !steps!.TryGetValue(Status, out var step))
            return;
        loadingCoroutine = null;
        ShowRetryView(step);
    }

    private void InitSteps() => steps ??= new Dictionary<ELoadingStatus, Func<IEnumerator>>
    {
        [ELoadingStatus.LoadLocalAsset] = LoadLocalAsset,
        [ELoadingStatus.FetchServerBaseInfo] = FetchServerBaseInfo,
        [ELoadingStatus.WaitForSDK] = WaitForSDK,
        [ELoadingStatus.SyncUserData] = SyncUserData,
        [ELoadingStatus.FetchPlayerBaseInfo] = FetchPlayerBaseInfo,
        [ELoadingStatus.FetchStoryDetails] = FetchStoryDetails,
        [ELoadingStatus.FetchResourceManifest] = FetchResourceManifest,
        [ELoadingStatus.CheckBaseAssetManifest] = CheckBaseAssetManifest,
        [ELoadingStatus.CheckPeripheralAssetManifest] = CheckPeripheralAssetManifest,
        [ELoadingStatus.CheckCardAssetManifest] = CheckCardAssetManifest,
        [ELoadingStatus.CheckAurivoxAudioManifest] = CheckAurivoxAudioManifest,
        [ELoadingStatus.CleanAssetCache] = CleanAssetCache,
        [ELoadingStatus.DownloadAssets] = DownloadAssets,
        [ELoadingStatus.LoadConfig] = LoadConfig,
        [ELoadingStatus.InitIAP] = InitIAP,
        [ELoadingStatus.InitTaskSystem] = InitTaskSystem,
        [ELoadingStatus.PreLoad] = PreLoad,
        [ELoadingStatus.WaitPopClose] = WaitPopClose,
    };

    private void ReLoading()
    {
        LogUtil.Information("[{0}] Reloading from {1}.", nameof(GameLoading), ELoadingStatus.SyncUserData);
        AnalyticsData.ResetSession();
        Status = ELoadingStatus.WaitForSDK;
        loadingCoroutine = StartRoutine(LoadingEntry());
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

    /// <summary>The last act of every step that did its work.</summary>
    private IEnumerator Next(ELoadingStatus status)
    {
        // A step that hands over late finds the loading further on: it walks there without running the steps between.
        var next = status + 1;
        while (steps!.ContainsKey(next) && !CheckStatus(next))
            next++;
        if (steps.TryGetValue(next, out var step))
        {
            yield return step();
            yield break;
        }
        Status = ELoadingStatus.End;
        if (RuntimeIndicator.EnableIndicator && UIChiefDirector.Instance?.overlay is { EnableCheatBox: true } overlay)
            overlay.StartRoutine(overlay.InitCheatBox());
        AnalyticsUtility.StartLoadingEnd("");
        LogUtil.Information("[GameLoading] Loading completed.");
    }

    /// <summary>Whether the step may be entered; the loading never goes back.</summary>
    private bool CheckStatus(ELoadingStatus status)
    {
        if (status < Status)
            return false;
        Status = status;
        LogUtil.Information("[{0}] Enter step: {1}", nameof(GameLoading), status);
        return true;
    }

    /// <summary>Lets the player start a failed step again.</summary>
    private void ShowRetryView(Func<IEnumerator> retryHandler) =>
        ShowRetryView(() => loadingCoroutine = StartRoutine(retryHandler()), retryHandler.Method.Name);

    private void ShowRetryView(Action retryHandler, string handlerName)
    {
        if (UIPopCommonWarningMin.AboutNetwork("BTN_RETRY") is { } view)
        {
            view.RegisterButton(
                () =>
                {
                    LogUtil.Information("[GameLoading] Retry selected. handler=" + handlerName);
                    retryHandler();
                },
                null);
            view.Open();
            return;
        }
        // The first scenes have no dialogs yet.
        LogUtil.Information("[GameLoading] Retrying automatically. handler=" + handlerName);
        StartRoutine(RetryLater(retryHandler));
    }

    private static IEnumerator RetryLater(Action retryHandler)
    {
        yield return PauseBeforeRetry;
        retryHandler();
    }
}
