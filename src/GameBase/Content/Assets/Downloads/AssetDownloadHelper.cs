namespace Quorvel.Assets;

/// <summary>
/// Collects what an asset or a sound needs, for a downloader, which finds out what is here already. The component also drives the queue of
/// lobby pictures.
/// </summary>
public sealed class AssetDownloadHelper : Singleton<AssetDownloadHelper>
{
    private readonly CardDownloadHelper _cardDownloadHelper = new();

    public CardDownloadHelper Card => _cardDownloadHelper;

    /// <summary>Adds the bundle with all that it needs. Nothing for null.</summary>
    public static void CheckIfNeedUpdate(BundleInfo? bundle, AssetManifest assetManifest, ISet<BundleInfo> needUpdates)
    {
        if (bundle is null || !needUpdates.Add(bundle))
            return;
        // What the bundle needs of another region comes with that region.
        foreach (var needed in bundle.deps.Where(assetManifest.ContainsBundle))
            CheckIfNeedUpdate(assetManifest.GetBundleInfo(needed), assetManifest, needUpdates);
    }

    /// <summary>The bundles with all that they need, without those that came with the program: these are used as they are.</summary>
    public static HashSet<BundleInfo> FindMissing(AssetManifest assetManifest, IEnumerable<BundleInfo?> wanted)
    {
        var missing = new HashSet<BundleInfo>();
        foreach (var bundle in wanted)
            CheckIfNeedUpdate(bundle, assetManifest, missing);
        missing.RemoveWhere(AssetBundleLoader.UsePacked);
        return missing;
    }

    /// <summary>Adds the sound bank, with all that it needs if that is wanted. Nothing for null.</summary>
    public static void CheckIfNeedUpdate(AurivoxSoundBankInfo? bank, ISet<AurivoxSoundBankInfo> needUpdates, bool includeDependencies)
    {
        if (bank is null || !needUpdates.Add(bank) || !includeDependencies || AurivoxAudioManager.Instance.AssetManifest is not { } manifest)
            return;
        foreach (var needed in manifest.GetBankDependenciesOfBank(bank.name) ?? [])
            CheckIfNeedUpdate(manifest.GetBankInfo(needed), needUpdates, includeDependencies: true);
    }

    protected override void OnUpdate() => Card.Update();

    protected override void OnDestroy() => Card.Dispose();
}
