using System.Collections;
using Quorvel.Assets;

namespace Quorvel.UI;

// The story's poster and its music, which come while the flown cover still fills the page.
public sealed partial class UIPopStoryLauncher
{
    private const float PosterInDelay = 0.2f, fadeTime = 0.42f;

    [Field] private SceneObject posterRoot = null!;
    [Field] private float fadeDelay;
    [Field] private Curve? fadeCurve;

    private AssetDownloader? assetDownloader;
    private SceneObject? Poster, BookBlurPoster;
    private string posterStoryCode = "";

    private IEnumerator ShowPoster(string targetCode)
    {
        yield return Wait.Seconds(PosterInDelay);
        if (posterStoryCode != targetCode)
        {
            Poster?.Destroy();
            yield return DownloadAssets(targetCode);
            var audio = AurivoxAudioManager.Instance;
            audio.LoadStoryThemeBanks(targetCode);
            audio.PostMainBGMStop();
            audio.PostStoryThemeBGMPlay(targetCode);
            Poster = ResourcesWrapper.LoadStoryPoster(targetCode)?.Instantiate(posterRoot);
            Poster?.GetOrAdd<UIPosterAdapt>();
            posterStoryCode = targetCode;
        }
        if (!BookBlurPoster.Alive() || !Poster.Alive())
            yield break;
        var blurred = BookBlurPoster;
        blurred.SetAsLastSibling();
        blurred.Get<Image>()?.FadeTo(0, fadeTime).Delay(fadeDelay).Ease(fadeCurve ?? Curve.Of(Ease.OutQuad)).OwnedBy(blurred).OnComplete(() => blurred.Destroy());
        BookBlurPoster = null;
    }

    /// <summary>The poster and the theme, where they aren't on this device yet.</summary>
    private IEnumerator DownloadAssets(string targetCode)
    {
        var (bundles, banks) = (new HashSet<BundleInfo>(), new HashSet<AurivoxSoundBankInfo>());
        var path = ResourcesWrapper.StoryPosterLoadablePath(targetCode, fallbackDefault: true);
        if (path is not null && !ResourcesAsset.Has<SceneObject>(path) && AssetBundleLoader.RemoteAssetManifests.GetValueOrDefault("Card") is { } manifest
            && manifest.ContainsAsset(path) && manifest.GetAssetInfo(path) is { } asset)
            AssetDownloadHelper.CheckIfNeedUpdate(manifest.GetBundleInfo(asset.bundle), manifest, bundles);
        AssetDownloadHelper.CheckIfNeedUpdate(AurivoxAudioManager.Instance.AssetManifest?.GetBankInfo(targetCode + "_Theme_BGM"), banks, includeDependencies: true);
        banks.RemoveWhere(static bank => PersistentFileUtil.Exists(bank.RelativePath));
        if (bundles.Count + banks.Count == 0)
            yield break;
        var downloader = assetDownloader = LobbyImageLoader.CreatePatientDownloader(bundles.Count + banks.Count, 5, null, this);
        foreach (var bank in banks)
            downloader.CreateAudioJob(AurivoxHelper.GetAurivoxPlatform(), bank, null);
        foreach (var bundle in bundles)
            downloader.CreateBundleJob(bundle, () => AssetBundleLoader.AddDownloaded(bundle));
        yield return downloader.Prepare();
        downloader.Run();
        while (!downloader.IsCompleted)
            yield return Wait.NextFrame;
        StopDownload();
    }

    private void StopDownload()
    {
        assetDownloader?.Stop();
        assetDownloader?.Dispose();
        assetDownloader = null;
    }

    private void StopTheme()
    {
        AurivoxAudioManager.Instance.PostStoryThemeBGMStop(storyCode);
        AurivoxAudioManager.Instance.UnloadStoryThemeBanks(storyCode);
    }
}
