using System.Collections;
using System.Diagnostics;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Quorvel.Loading;

/// <summary>
/// Bundles and sound banks on their way to this device: first <see cref="Prepare"/>, then <see cref="Run"/>. Disposing ends the download.
/// </summary>
internal sealed class ContentDownload : IDisposable
{
    private const int AtOnce = 5, MostTries = 3, LongestPause = 30;

    /// <summary>Free space that stays for saves and the system.</summary>
    private const int SpareMegabytes = 100;

    private readonly AssetDownloader downloader;
    private readonly string caller, step, amount;
    private readonly Stopwatch watch = new();

    /// <param name="caller">As the log names it, like <paramref name="step"/>.</param>
    /// <param name="onPaused">Called with the reason when a fault has paused the download, until <see cref="Resume"/>.</param>
    public ContentDownload(string caller, string step,
        IReadOnlyCollection<BundleInfo> bundles, IReadOnlyCollection<AurivoxSoundBankInfo> banks, Action<string>? onPaused = null)
    {
        (this.caller, this.step, amount) = (caller, step, $"bundles={bundles.Count} banks={banks.Count}");
        downloader = AssetDownloader.CreateDownloader(bundles.Count + banks.Count, AtOnce, null, (code, error) =>
        {
            LogUtil.Error($"[{caller}] {step} failed. code={code} error={error} {amount} retryTimes={AssetDownloader.RetryTimes} useCDN={AssetDownloader.UseCDN} network={NetworkUtility.Reachability}");
            (IsPaused, IsRefused) = (true, code > 0);
            onPaused?.Invoke(error);
        });
        foreach (var bank in banks)
            downloader.CreateAudioJob(AurivoxHelper.GetAurivoxPlatform(), bank, null);
        foreach (var bundle in bundles)
            downloader.CreateBundleJob(bundle, () => AssetBundleLoader.AddDownloaded(bundle));
    }

    /// <summary>What a story's own page and its loading screen show and play.</summary>
    public static ContentDownload OfPosterAndTheme(string storyCode, string caller, string step)
    {
        var (bundles, banks) = (new HashSet<BundleInfo>(), new HashSet<AurivoxSoundBankInfo>());
        AssetDownloadHelper.CheckIfNeedUpdate(AurivoxAudioManager.Instance.AssetManifest?.GetBankInfo(storyCode + "_Theme_BGM"), banks, includeDependencies: true);
        if (AssetBundleLoader.RemoteAssetManifests.GetValueOrDefault(ManifestInfo.Card) is { } cards
            && ResourcesWrapper.StoryPosterLoadablePath(storyCode, fallbackDefault: true) is { } poster && cards.ContainsAsset(poster))
            bundles = AssetDownloadHelper.FindMissing(cards, [cards.GetBundleOf(poster)]);
        return new ContentDownload(caller, step, bundles, banks);
    }

    /// <summary>Once prepared: there is nothing to fetch.</summary>
    public bool HasAll => downloader.HasAll;

    public bool IsPaused { get; private set; }

    /// <summary>The host answered, but doesn't give the file: it may have a newer one.</summary>
    public bool IsRefused { get; private set; }

    public long ElapsedMilliseconds => watch.ElapsedMilliseconds;

    public long TotalBytes => downloader.TotalDownloadSize;

    public float TotalMegabytes => TotalBytes / 1024f / 1024f;

    /// <summary>0 to 1.</summary>
    public float Progress => downloader.Progress;

    /// <summary>Finds out what is on this device already.</summary>
    public IEnumerator Prepare()
    {
        yield return downloader.Prepare();
        LogUtil.Information("[{0}] Total Download Size: {1}M", caller, TotalMegabytes);
    }

    /// <summary>What is missing fits on the disk, with some room to spare.</summary>
    public bool HasRoom()
    {
        var available = DiskUtil.GetAvailableSpace();
        LogUtil.Information("[{0}] Available Space: {1}M", caller, available);
        if (TotalBytes == 0 || TotalMegabytes + SpareMegabytes <= available)
            return true;
        LogUtil.Warning($"[{caller}] {step} blocked by insufficient disk space. downloadBytes={TotalBytes} availableMB={available:F1} requiredAvailableMB={TotalMegabytes + SpareMegabytes:F1}");
        return false;
    }

    /// <summary>Ends when everything is there, however often it was paused.</summary>
    /// <param name="onProgress">Called every frame.</param>
    public IEnumerator Run(Action? onProgress = null)
    {
        watch.Start();
        downloader.Run();
        while (!downloader.IsCompleted)
        {
            onProgress?.Invoke();
            yield return Wait.NextFrame;
        }
        LogUtil.Information($"[{caller}] {step} completed. bytes={TotalBytes} elapsedMs={watch.ElapsedMilliseconds} {amount} useCDN={AssetDownloader.UseCDN} network={NetworkUtility.Reachability}");
    }

    /// <summary>For content that the game can do without: goes on by itself after a fault, later each time, and gives up in the end.</summary>
    /// <param name="mostTries">While there is no way to the host. What the host itself refuses is given up sooner.</param>
    public IEnumerator TryToRun(int mostTries = MostTries)
    {
        downloader.Run();
        var tries = 1;
        while (!downloader.IsCompleted)
        {
            yield return Wait.NextFrame;
            if (!IsPaused)
                continue;
            if (tries >= (IsRefused ? MostTries : mostTries))
                yield break;
            yield return Wait.RealSeconds(Math.Min(LongestPause, tries++));
            Resume();
        }
    }

    public void Resume()
    {
        IsPaused = false;
        downloader.Resume();
    }

    public void Dispose() => downloader.Dispose();
}
