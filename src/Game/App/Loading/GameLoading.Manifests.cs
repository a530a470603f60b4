using System.Collections;
using Quorvel.Assets;
using Quorvel.Config.Remote;
using Quorvel.CoreUtil;

namespace Quorvel.Loading;

// What the content host has by now, and what of it the lobby needs.
public sealed partial class GameLoading
{
    private readonly ContentManifests manifests = new(nameof(GameLoading));

    /// <summary>Candidates: what of them is missing, the download finds out.</summary>
    private readonly HashSet<BundleInfo> toUpdateBundles = [];

    private readonly HashSet<AurivoxSoundBankInfo> toUpdateAurivoxBanks = [];

    /// <summary>Minutes since 1970, so that nothing between here and the host answers with an old list for long.</summary>
    public static long requestQuery => TimeUtil.GetSecondsFromEpoch(DateTime.UtcNow) / 60;

    private IEnumerator FetchResourceManifest()
    {
        var error = "";
        yield return manifests.LoadIndex(fault => error = fault);
        if (error.Length > 0)
        {
            AnalyticsUtility.StartLoadingEnd(error);
            ShowRetryView(FetchResourceManifest);
            yield break;
        }
        yield return Next(ELoadingStatus.FetchResourceManifest);
    }

    private IEnumerator CheckBaseAssetManifest()
    {
        toUpdateBundles.Clear();
        return CheckManifest(ManifestInfo.Base, CheckBaseAssetManifest, ELoadingStatus.CheckBaseAssetManifest, manifest =>
            toUpdateBundles.UnionWith(AssetDownloadHelper.FindMissing(manifest, manifest.Bundles)));
    }

    private IEnumerator CheckPeripheralAssetManifest() =>
        CheckManifest(ManifestInfo.Peripheral, CheckPeripheralAssetManifest, ELoadingStatus.CheckPeripheralAssetManifest, manifest =>
        {
            var wanted = manifest.Assets.Where(static asset => IsWantedAtStart(asset.path)).Select(asset => manifest.GetBundleInfo(asset.bundle));
            toUpdateBundles.UnionWith(AssetDownloadHelper.FindMissing(manifest, wanted));
            TranslateManager.Instance.RefreshFontSettingWhenNonDefaultLanguage();
        });

    private IEnumerator CheckCardAssetManifest()
    {
        AssetManifest? cards = null;
        yield return DownloadRegionAssetManifest(ManifestInfo.Card, CheckCardAssetManifest, manifest => cards = manifest);
        if (cards is null)
            yield break;
        yield return DownloadCardsConfig(cards);
        var pictures = LobbyPictures().ToLookup(cards.ContainsAsset);
        foreach (var path in pictures[false])
            LogUtil.Error("[GameLoading] Card asset is missing from manifest: " + path);
        toUpdateBundles.UnionWith(AssetDownloadHelper.FindMissing(cards, pictures[true].Select(cards.GetBundleOf)));
        yield return Next(ELoadingStatus.CheckCardAssetManifest);
    }

    private IEnumerator CheckAurivoxAudioManifest()
    {
        AurivoxAssetManifest? sounds = null;
        yield return LoadManifest(ManifestInfo.Audio, nameof(CheckAurivoxAudioManifest), CheckAurivoxAudioManifest,
            static json => AurivoxAssetManifest.Read(json.Span), manifest => sounds = manifest);
        if (sounds is null)
            yield break;
        AurivoxAudioManager.Instance.AssetManifest = sounds;
        toUpdateAurivoxBanks.Clear();
        foreach (var bank in AurivoxAudioManager.BaseBanks)
            AssetDownloadHelper.CheckIfNeedUpdate(sounds.GetBankInfo(bank), toUpdateAurivoxBanks, includeDependencies: true);
        AnalyticsUtility.StartLoadingEvent(ELoadingStatus.CheckAurivoxAudioManifest);
        yield return Next(ELoadingStatus.CheckAurivoxAudioManifest);
    }

    private IEnumerator CheckManifest(string region, Func<IEnumerator> step, ELoadingStatus status, Action<AssetManifest> collect)
    {
        AssetManifest? known = null;
        yield return DownloadRegionAssetManifest(region, step, manifest => known = manifest);
        if (known is null)
            yield break;
        collect(known);
        yield return Next(status);
    }

    /// <summary>Makes a region's assets known. After a failure nothing is called.</summary>
    private IEnumerator DownloadRegionAssetManifest(string name, Func<IEnumerator> step, Action<AssetManifest> onKnown) =>
        LoadManifest(name, $"{nameof(DownloadRegionAssetManifest)}[{name}]", step, AssetManifest.Read, manifest =>
        {
            AssetBundleLoader.RemoteAssetManifests[name] = manifest;
            AssetBundleLoader.AddAssets(manifest);
            onKnown(manifest);
        });

    /// <summary>After a failure the player can start the step again, and nothing is called.</summary>
    private IEnumerator LoadManifest<T>(string name, string logName, Func<IEnumerator> step, Func<ReadOnlyMemory<byte>, T> read, Action<T> onLoaded) where T : class
    {
        if (FindRegion(name) is { } region)
            yield return manifests.Load(region, logName, read, (manifest, fault) =>
            {
                if (manifest is not null)
                {
                    onLoaded(manifest);
                    return;
                }
                AnalyticsUtility.StartLoadingEnd(fault);
                ShowRetryView(step);
            });
    }

    /// <summary>Null for a region that the host's list lacks: only another list can help, so the player's next try asks for that.</summary>
    private AssetRegionInfo? FindRegion(string name)
    {
        if (AssetBundleLoader.ManifestInfo?.FindRegion(name) is { } region)
            return region;
        LogUtil.Error($"[GameLoading] CANNOT find `{name}` in ManifestInfo!");
        ShowRetryView(FetchResourceManifest);
        return null;
    }

    private static bool IsWantedAtStart(string path) => (RuntimeIndicator.EnableIndicator || !path.StartsWith("Font/Zh/"))
        && !path.StartsWith("UI/Widgets/Stories/Cheat/") && !WCBundleDownload.ShouldDeferInitialDownload(path);

    /// <summary>Comes first, since this file says which pictures there are.</summary>
    private IEnumerator DownloadCardsConfig(AssetManifest cards)
    {
        if (!cards.ContainsAsset(ResourcesRoute.CardsConfig)
            || AssetDownloadHelper.FindMissing(cards, [cards.GetBundleOf(ResourcesRoute.CardsConfig)]) is not { Count: > 0 } bundles)
            yield break;
        ContentDownload? download = null;
        using (download = new ContentDownload(nameof(GameLoading), nameof(DownloadCardsConfig), bundles, [],
            _ => ShowRetryView(() => download!.Resume(), nameof(ContentDownload.Resume))))
        {
            yield return download.Prepare();
            yield return download.Run();
        }
        CardsConfig.Clear();
    }

    /// <summary>What the lobby shows first. Other covers come when they are seen.</summary>
    private static IEnumerable<string> LobbyPictures()
    {
        var catalogue = GameConfigManager.Instance;
        var newcomers = catalogue.GetAllNewUserRecommendedStoryCodes()
            .ToDictionary(static code => code, static code => ResourcesWrapper.StoryRecommendLoadablePath(code, fallbackDefault: true));
        foreach (var (code, _) in newcomers.Where(static card => card.Value is null))
            LogUtil.Error("[GameLoading] Newbie recommendation card is unavailable: " + code);
        return
        [
            ResourcesRoute.CategoryDefault, ResourcesRoute.CardDefault, ResourcesRoute.CardBlurDefault, ResourcesRoute.ChartDefault, ResourcesRoute.PosterDefault,
            .. catalogue.GetCarouselStories().Select(static code => ResourcesWrapper.StoryCarouselCardLoadablePath(code, fallbackDefault: false)).OfType<string>(),
            .. newcomers.Values.OfType<string>(),
            .. catalogue.GetAllStoryCodes().Select(static code => ResourcesWrapper.StoryBlurCardLoadablePath(code, fallbackDefault: true)).OfType<string>(),
            "Config/LocalizationBook/Localization_Book",
        ];
    }
}
