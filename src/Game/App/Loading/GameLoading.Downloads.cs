using System.Collections;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

namespace Quorvel.Loading;

// Room for new content, and its way to this device.
public sealed partial class GameLoading
{
    /// <summary>The day on which the player was asked last, counted from 1970.</summary>
    public const string PREFS_KEY_CACHE_CLEAN_SHOW_TIME = "PREFS_KEY_CACHE_CLEAN_SHOW_TIME";

    private const int DaysBetweenCleanings = 7, KeptStories = 3;
    private const long CacheNeedsCleaningFrom = 1L << 30;

    /// <summary>Megabytes over a phone company's network that nobody is asked about, unless the settings say otherwise.</summary>
    private const float UsualNonWifiDownloadSize = 5;

    /// <summary>Offers, once a week at most, to let old stories go.</summary>
    private IEnumerator CleanAssetCache()
    {
        var today = (int)(TimeUtil.GetSecondsFromEpoch(DateTime.UtcNow) / 86400);
        if (today - Preferences.GetInt(PREFS_KEY_CACHE_CLEAN_SHOW_TIME, 0) >= DaysBetweenCleanings && AssetCacheCleaner.GetTotalSize() > CacheNeedsCleaningFrom)
            yield return OfferCleaning(today);
        yield return Next(ELoadingStatus.CleanAssetCache);
    }

    private static IEnumerator OfferCleaning(int today)
    {
        var stories = PlayerDataManager.Instance.VisitedStories.Take(KeptStories).ToList();
        yield return AssetCacheCleaner.DownloadAssetManifests(stories, null, null, AskForNetwork);
        var kept = (
            Manifests: AssetCacheCleaner.GetAssetManifestSet(stories),
            Bundles: AssetCacheCleaner.GetResourcesAssetSet(stories),
            Banks: AssetCacheCleaner.GetSoundBankSet(stories));
        var size = AssetCacheCleaner.GetTotalSizeExcept(kept.Manifests, kept.Bundles, kept.Banks);
        if (size < 1)
            yield break;
        var view = UIPopCommonWarning.CreateView("ASSET_CACHE_CLEAN_CONFIRM_CONTENT", "ASSET_CACHE_CLEAN_CONFIRM_TITLE",
            "ASSET_CACHE_CLEAN_CONFIRM_OK", "ASSET_CACHE_CLEAN_CONFIRM_NO", bSingleButton: false);
        if (view is null)
            yield break;
        view.RefreshContentText("ASSET_CACHE_CLEAN_CONFIRM_CONTENT", new Dictionary<string, string> { ["CleanSize"] = CountText.OfBytes(size) });
        bool? mayClean = null;
        view.RegisterButton(() => mayClean = true, () => mayClean = false);
        view.Open();
        Preferences.SetInt(PREFS_KEY_CACHE_CLEAN_SHOW_TIME, today);
        Preferences.Save();
        while (mayClean is null)
            yield return Wait.NextFrame;
        if (mayClean == true)
            AssetCacheCleaner.DeleteAllExcept(kept.Manifests, kept.Bundles, kept.Banks);
    }

    private static IEnumerator AskForNetwork() => Ask("TIPS_NETWORK_ERROR_DESC", "TIPS_NETWORK_ERROR_TITLE", "BTN_RETRY");

    private IEnumerator DownloadAssets()
    {
        DownloadProgress = 0;
        ContentDownload? download = null;
        using (download = new ContentDownload(nameof(GameLoading), nameof(DownloadAssets), toUpdateBundles, toUpdateAurivoxBanks, error =>
        {
            AnalyticsUtility.StartLoadingEnd("(Download Error)" + error);
            ShowRetryView(() => download!.Resume(), nameof(ContentDownload.Resume));
        }))
        {
            yield return download.Prepare();
            if (download.HasAll)
                LogUtil.Information("[GameLoading] DownloadAssets skipped; no updates are required.");
            else if (!download.HasRoom())
            {
                AskForDiskSpace(() => Start(DownloadAssets()));
                yield break;
            }
            else
            {
                yield return WaitForNetworkReachable();
                yield return AskBeforePaidDownload(download.TotalMegabytes);
                yield return download.Run(() =>
                {
                    DownloadProgress = download.Progress;
                    TamberEventManager.Raise(new LoadingSceneProcessUpdateEvent(download.TotalMegabytes * DownloadProgress, download.TotalMegabytes));
                });
                DownloadProgress = 1;
                ResourcesCache.ClearAll();
                AnalyticsUtility.DownloadAssets(nameof(GameLoading), NetworkUtility.Reachability,
                    download.TotalBytes, download.ElapsedMilliseconds, AssetDownloader.UseCDN);
                // The full bar can be seen.
                yield return Wait.RealSeconds(1);
            }
        }
        AnalyticsUtility.StartLoadingEvent(ELoadingStatus.DownloadAssets);
        yield return Next(ELoadingStatus.DownloadAssets);
    }

    private IEnumerator WaitForNetworkReachable()
    {
        while (NetworkUtility.Reachability == NetworkReachability.NotReachable)
        {
            LogUtil.Warning("[GameLoading] DownloadAssets is waiting for network connectivity.");
            var isAsked = false;
            ShowRetryView(() => isAsked = true, nameof(WaitForNetworkReachable));
            while (!isAsked)
                yield return Wait.NextFrame;
        }
    }

    /// <summary>Where the player pays by the megabyte.</summary>
    private static IEnumerator AskBeforePaidDownload(float megabytes)
    {
        LogUtil.Information($"DownloadAssets: NetworkReachability {NetworkUtility.Reachability}");
        var threshold = DataEntityManager.Instance.NonWifiDownloadSize is > 0 and var set ? set : UsualNonWifiDownloadSize;
        if (NetworkUtility.Reachability == NetworkReachability.ReachableViaCarrierDataNetwork && megabytes >= threshold)
            yield return Ask("GAMELOAD_DOWNLOADSIZE_TIP", "GAMELOAD_DOWNLOADSIZE_TITTLE", "GAMELOAD_DOWNLOADSIZE_CONFIRM",
                new Dictionary<string, string> { ["TOTALSIZE"] = CountText.WithTenths(megabytes) });
    }

    /// <summary>Ends when the player has tapped the only button.</summary>
    private static IEnumerator Ask(string contentId, string titleId, string okId, IReadOnlyDictionary<string, string>? param = null)
    {
        if (UIPopCommonWarningMin.CreateView(contentId, titleId, okId, "", bSingleButton: true) is not { } view)
            yield break;
        if (param is not null)
            view.RefreshContentText(contentId, param);
        var isAnswered = false;
        view.RegisterButton(() => isAnswered = true, null);
        view.Open();
        while (!isAnswered)
            yield return Wait.NextFrame;
    }
}
