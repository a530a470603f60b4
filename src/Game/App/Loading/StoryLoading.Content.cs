using System.Collections;
using Quorvel.Assets;
using Quorvel.UI;

namespace Quorvel.Loading;

// What the chapter needs that this device doesn't have yet.
public sealed partial class StoryLoading
{
    /// <summary>For a story that is still being made.</summary>
    private const int LongestWaitSeconds = 180;

    private readonly ContentManifests manifests = new(nameof(StoryLoading));
    private readonly HashSet<BundleInfo> toUpdateBundles = [];
    private readonly HashSet<AurivoxSoundBankInfo> toUpdateBanks = [];

    private bool IsStillMade => AssetBundleLoader.ManifestInfo is { isGrowing: true } known && known.FindRegion(storyCode) is null;

    /// <summary>A story can be read without its poster and its theme: after a few tries the loading goes on.</summary>
    private IEnumerator LoadPosterAndBGM()
    {
        using (var download = ContentDownload.OfPosterAndTheme(storyCode, nameof(StoryLoading), nameof(LoadPosterAndBGM)))
        {
            yield return download.Prepare();
            yield return download.TryToRun();
        }
        yield return Next(EStoryLoadingStatus.LoadPosterAndBGM);
    }

    private IEnumerator CheckStoryManifest()
    {
        if (AssetBundleLoader.ManifestInfo?.FindRegion(storyCode) is null)
            yield return WaitForNewStory();
        if (IsStillMade)
        {
            AskForPatience();
            yield break;
        }
        if (AssetBundleLoader.ManifestInfo?.FindRegion(storyCode) is not { } region)
        {
            Fail($"[StoryLoading] CANNOT find `{storyCode}` in ManifestInfo!", CheckStoryManifest);
            yield break;
        }
        if (!AssetBundleLoader.RemoteAssetManifests.TryGetValue(region.name, out var manifest))
        {
            var (error, isStored) = ("", PersistentFileUtil.Exists(region.CachedManifest));
            if (!isStored)
                AnalyticsUtility.ChapterAssetDownloadBegin("AssetManifestDownloadStart");
            yield return manifests.Load(region, nameof(CheckStoryManifest), AssetManifest.Read, (read, fault) => (manifest, error) = (read, fault));
            if (manifest is null)
            {
                AnalyticsUtility.ChapterAssetDownloadEnd(error);
                ShowRetryView(StartOver);
                yield break;
            }
            if (!isStored)
                AnalyticsUtility.ChapterAssetDownloadBegin("AssetManifestDownloadEnd");
            AssetBundleLoader.RemoteAssetManifests[region.name] = manifest;
        }
        AssetBundleLoader.AddAssets(manifest);
        yield return Next(EStoryLoadingStatus.CheckStoryManifest);
    }

    /// <summary>The story came out after the game was started, or the host is still making it.</summary>
    private IEnumerator WaitForNewStory()
    {
        yield return manifests.LoadIndex(missing: storyCode);
        for (var waited = 0; waited < LongestWaitSeconds && IsStillMade; waited++)
        {
            TamberEventManager.Raise(new StoryIsMadeEvent(isReady: false));
            yield return Wait.RealSeconds(1);
            yield return manifests.LoadIndex(missing: storyCode);
        }
        TamberEventManager.Raise(new StoryIsMadeEvent(isReady: true));
        // Its music is in a newer list, too.
        if (AssetBundleLoader.ManifestInfo?.FindRegion(ManifestInfo.Audio) is { } sounds)
            yield return manifests.Load(sounds, "CheckAurivoxAudioManifest", static json => AurivoxAssetManifest.Read(json.Span), static (read, _) =>
                AurivoxAudioManager.Instance.AssetManifest = read ?? AurivoxAudioManager.Instance.AssetManifest);
    }

    /// <summary>The chapter's own list comes first: it says what else to fetch.</summary>
    private IEnumerator Prepare()
    {
        var manifest = AssetBundleLoader.RemoteAssetManifests[storyCode];
        var list = ResourcesRoute.ResourceList(storyCode, chapterIndex, scriptVersion);
        toUpdateBundles.Clear();
        toUpdateBanks.Clear();
        if (!manifest.ContainsAsset(list))
        {
            Fail($"[StoryLoading] RuntimePrepare failed. ResourceList Null! Code:{storyCode} AssetRegion:{storyCode}", StartOver);
            yield break;
        }
        yield return Fetch("ResourceList download", AssetDownloadHelper.FindMissing(manifest, [manifest.GetBundleOf(list)]), []);
        if (DataEntityManager.Instance.GetResourceList(storyCode, chapterIndex, scriptVersion) is not { } resources)
        {
            Fail($"[StoryLoading] ResourceList is null after download. story={storyCode} chapter={chapterIndex} scriptVersion={scriptVersion}", StartOver);
            yield break;
        }

        var paths = resources.DataList.Select(static row => row.Path.Replace("{CharAtlasSuffix}", SpriteAtlasProxy.CharAtlasSuffix))
            .Append(ResourcesRoute.StoryMinScript(storyCode, chapterIndex, scriptVersion))
            .Append(ResourcesRoute.StoryLocalization(storyCode, 0, 0)).Append(ResourcesRoute.StoryLocalization(storyCode, chapterIndex, scriptVersion))
            .Where(static path => !path.StartsWith("Audio/")).ToHashSet();
        LogUtil.Information($"[StoryLoading] ResourceList loaded. story={storyCode} chapter={chapterIndex} assetCount={paths.Count}");
        foreach (var path in paths.Where(path => !manifest.ContainsAsset(path)))
        {
            LogUtil.Error("[StoryLoading] Prepare Error: " + path);
            AnalyticsUtility.ChapterAssetDownloadEnd("[StoryLoading] Prepare Error: " + path);
        }
        toUpdateBundles.UnionWith(AssetDownloadHelper.FindMissing(manifest, paths.Where(manifest.ContainsAsset).Select(manifest.GetBundleOf)));
        AddBanks();
        yield return Next(EStoryLoadingStatus.Prepare);
    }

    private void AddBanks()
    {
        if (AurivoxAudioManager.Instance.AssetManifest is not { } sounds)
            return;
        AssetDownloadHelper.CheckIfNeedUpdate(sounds.GetBankInfo(storyCode + "_SFX"), toUpdateBanks, includeDependencies: true);
        AssetDownloadHelper.CheckIfNeedUpdate(sounds.GetBankInfo(storyCode + "_Scene_BGM"), toUpdateBanks, includeDependencies: false);
        foreach (var bank in sounds.GetBankDependencies(AurivoxHelper.GetEventID($"{storyCode}_{chapterIndex}_BGM_Play")) ?? [])
            if (sounds.GetBankInfo(bank) is { } needed && needed.name != storyCode + "_Scene_BGM")
                AssetDownloadHelper.CheckIfNeedUpdate(needed, toUpdateBanks, includeDependencies: true);
    }

    private IEnumerator DownloadAssets()
    {
        var isThere = false;
        yield return Fetch("RuntimeDownloadAssets", toUpdateBundles, toUpdateBanks, isLarge: true, () => isThere = true);
        if (isThere)
            yield return Next(EStoryLoadingStatus.Download);
    }

    /// <param name="isLarge">The download's size shows, and there must be room for it on the disk.</param>
    /// <param name="onDone">Called when everything is there. Without room the reader is asked instead, and may start the step again.</param>
    private IEnumerator Fetch(string step, IReadOnlyCollection<BundleInfo> bundles, IReadOnlyCollection<AurivoxSoundBankInfo> banks,
        bool isLarge = false, Action? onDone = null)
    {
        ContentDownload? download = null;
        using (download = new ContentDownload(nameof(StoryLoading), step, bundles, banks, error =>
        {
            AnalyticsUtility.ChapterAssetDownloadEnd(error);
            ShowRetryView(() => GoOn(download!), nameof(ContentDownload.Resume));
        }))
        {
            if (bundles.Count + banks.Count > 0)
                yield return download.Prepare();
            if (download.HasAll)
                LogUtil.Information($"[StoryLoading] {step} skipped; no updates are required. story={storyCode} chapter={chapterIndex}");
            else if (isLarge && !download.HasRoom())
            {
                AskForDiskSpace();
                yield break;
            }
            else
            {
                yield return download.Run(!isLarge ? null : () =>
                {
                    DownloadProgress = download.Progress;
                    TamberEventManager.Raise(new SceneLoadingProcessUpdateEvent(download.TotalMegabytes * DownloadProgress, download.TotalMegabytes));
                });
                if (isLarge)
                    AnalyticsUtility.DownloadAssets(nameof(StoryLoading), NetworkUtility.Reachability,
                        download.TotalBytes, download.ElapsedMilliseconds, AssetDownloader.UseCDN);
            }
        }
        if (isLarge)
            DownloadProgress = 1;
        onDone?.Invoke();
    }

    private void GoOn(ContentDownload download)
    {
        if (!download.IsRefused)
        {
            download.Resume();
            return;
        }
        base.Stop();
        Start(StartOver());
    }

    /// <summary>Whoever makes the stories has perhaps been stopped; the next start of the game goes on with them.</summary>
    private void AskForPatience()
    {
        var view = UIPopCommonWarningMin.CreateView(
            "STORY_NOT_READY_DESC", "STORY_NOT_READY_TITLE", "BTN_RETRY", "BTN_BACK_TO_LOBBY", bSingleButton: false);
        if (view is null)
            return;
        view.RegisterButton(() => Start(CheckStoryManifest()), BackToLobby);
        view.Open();
    }

    private void AskForDiskSpace()
    {
        var view = UIPopCommonWarningMin.CreateView(
            "DISK_FULL_WARNING_CONTENT", "DISK_FULL_WARNING_TITLE", "BTN_RETRY", "BTN_BACK_TO_LOBBY", bSingleButton: false);
        if (view is null)
            return;
        view.RegisterButton(() => Start(DownloadAssets()), BackToLobby);
        view.Open();
    }

    /// <summary>What the host says doesn't fit together: it may have changed since the game was started.</summary>
    private IEnumerator StartOver()
    {
        AssetBundleLoader.RemoteAssetManifests.Remove(storyCode);
        yield return manifests.LoadIndex();
        // The steps after this one begin anew, too.
        Status = EStoryLoadingStatus.CheckStoryManifest;
        yield return CheckStoryManifest();
    }

    private void Fail(string fault, Func<IEnumerator> retryHandler)
    {
        LogUtil.Error(fault);
        CrashlyticsHelper.LogException(fault, "no stack");
        AnalyticsUtility.ChapterAssetDownloadEnd(fault);
        ShowRetryView(retryHandler);
    }
}
