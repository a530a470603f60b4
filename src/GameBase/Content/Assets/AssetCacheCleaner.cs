/*
 * Measures and deletes downloaded manifests, bundles and sound banks, either all of them or those
 * that a set of paths doesn't name. DownloadAssetManifests puts the manifest texts into Texts and,
 * if the disk takes them, into files; the set builders read these texts and turn story codes into
 * relative paths. Size and deletion share the same file filters, so a size told beforehand covers
 * the files that a deletion would try, as long as the folders and sets stay the same. Each
 * deletion ends by letting AssetBundleLoader forget bundles whose files are gone.
 */
using System.Collections;
using System.Text;
using Quorvel.CoreUtil;

namespace Quorvel.Assets;

/// <summary>
/// Frees the space of downloaded content that no kept story needs. First <see cref="DownloadAssetManifests"/>, then the three sets of files
/// to keep; a set that can't be told is null, and then nothing of its kind counts as superfluous. Main thread.
/// </summary>
public static class AssetCacheCleaner
{
    /// <summary>
    /// The pause between tries doubles up to its limit: 1, 2, 4, 8, 16, 30, 30 seconds. The other
    /// limit is the timeout of a single request.
    /// </summary>
    private const int LongestPauseSeconds = 30, LongestAnswerSeconds = 30;

    /// <summary>Manifests of this run, by region, each with its place: a full disk, the reason to clean, may not take them.</summary>
    private static readonly Dictionary<string, (string? Path, string Text)> Texts = [];

    /// <summary>
    /// Audio is missing here because Regions appends it itself, after the stories.
    /// </summary>
    private static readonly string[] AlwaysKeptRegions = [ManifestInfo.Base, ManifestInfo.Card, ManifestInfo.Peripheral];

    static AssetCacheCleaner() => SimpleSingletons.Add(Texts.Clear);

    /// <summary>Bytes of all downloaded content.</summary>
    public static long GetTotalSize() => GetTotalAssetManifestSize() + GetTotalResourcesAssetSize() + GetTotalSoundBankSize();

    /// <summary>
    /// Sizes are summed from the disk at each call, so they follow deletions and downloads without
    /// any upkeep.
    /// </summary>
    public static long GetTotalAssetManifestSize() => SizeOf(FilesIn(AssetRegionInfo.Folder));

    public static long GetTotalResourcesAssetSize() => SizeOf(FilesIn(BundleInfo.Folder));

    public static long GetTotalSoundBankSize() => SizeOf(FilesIn(AurivoxAudioManager.BankFolder));

    /// <summary>Bytes that <see cref="DeleteAllExcept"/> would free.</summary>
    public static long GetTotalSizeExcept(IReadOnlySet<string>? manifests, IReadOnlySet<string>? bundles, IReadOnlySet<string>? banks) =>
        GetTotalAssetManifestSizeExcept(manifests) + GetTotalResourcesAssetSizeExcept(bundles) + GetTotalSoundBankSizeExcept(banks);

    public static long GetTotalAssetManifestSizeExcept(IReadOnlySet<string>? manifests) => SizeOf(Superfluous(AssetRegionInfo.Folder, manifests));

    public static long GetTotalResourcesAssetSizeExcept(IReadOnlySet<string>? bundles) => SizeOf(Superfluous(BundleInfo.Folder, bundles));

    public static long GetTotalSoundBankSizeExcept(IReadOnlySet<string>? banks) => SizeOf(Superfluous(AurivoxAudioManager.BankFolder, banks));

    /// <summary>All downloaded content, kept stories too: only after the player has said yes.</summary>
    public static void DeleteAll()
    {
        DeleteAllAssetManifests();
        DeleteAllResourcesAssets();
        DeleteAllSoundBanks();
    }

    /// <summary>
    /// Texts isn't cleared with the files, so a manifest read earlier in this run can still be told
    /// from memory.
    /// </summary>
    public static void DeleteAllAssetManifests() => Delete(FilesIn(AssetRegionInfo.Folder));

    public static void DeleteAllResourcesAssets() => Delete(FilesIn(BundleInfo.Folder));

    public static void DeleteAllSoundBanks() => Delete(FilesIn(AurivoxAudioManager.BankFolder));

    /// <summary>
    /// Each set guards its own folder only: with null for banks, all sound banks stay while the
    /// other two folders are still sorted out.
    /// </summary>
    public static void DeleteAllExcept(IReadOnlySet<string>? manifests, IReadOnlySet<string>? bundles, IReadOnlySet<string>? banks)
    {
        DeleteAllAssetManifestsExcept(manifests);
        DeleteAllResourcesAssetsExcept(bundles);
        DeleteAllSoundBanksExcept(banks);
    }

    public static void DeleteAllAssetManifestsExcept(IReadOnlySet<string>? manifests) => Delete(Superfluous(AssetRegionInfo.Folder, manifests));

    public static void DeleteAllResourcesAssetsExcept(IReadOnlySet<string>? bundles) => Delete(Superfluous(BundleInfo.Folder, bundles));

    public static void DeleteAllSoundBanksExcept(IReadOnlySet<string>? banks) => Delete(Superfluous(AurivoxAudioManager.BankFolder, banks));

    /// <summary>Paths of the manifests that the stories need now, with those that are always needed.</summary>
    public static HashSet<string>? GetAssetManifestSet(IReadOnlyCollection<string>? codes) =>
        AssetBundleLoader.ManifestInfo is null ? null : [.. Regions(codes).Select(static region => region.CachedManifest)];

    /// <summary>
    /// One unreadable manifest makes the whole result null, since a partial set would let needed
    /// bundles be deleted. An empty result becomes null too, as happens when no ManifestInfo is
    /// known and Regions finds nothing.
    /// </summary>
    public static HashSet<string>? GetResourcesAssetSet(IReadOnlyCollection<string>? codes)
    {
        var kept = new HashSet<string>();
        // The audio manifest has another format and lists banks instead of bundles;
        // GetSoundBankSet reads it.
        foreach (var region in Regions(codes).Where(static region => region.name != ManifestInfo.Audio))
            if (Read(region, text => GetResourcesAssetSet(text, kept)) is null)
                return null;
        return kept.Count > 0 ? kept : null;
    }

    /// <summary>Adds the bundles of one manifest.</summary>
    /// <exception cref="InvalidDataException">The text is no manifest.</exception>
    public static ISet<string> GetResourcesAssetSet(string assetManifestText, ISet<string> assetSet)
    {
        assetSet.UnionWith(AssetManifest.Read(Encoding.UTF8.GetBytes(assetManifestText)).Bundles.Select(static bundle => bundle.RelativePath));
        return assetSet;
    }

    /// <summary>
    /// Collects bank names first, then turns them into file paths. Null when the audio region isn't
    /// published or its manifest can't be read, which leaves the bank folder untouched.
    /// </summary>
    public static HashSet<string>? GetSoundBankSet(IReadOnlyCollection<string>? codes)
    {
        if (AssetBundleLoader.ManifestInfo?.FindRegion(ManifestInfo.Audio) is not { } region
            || Read(region, static text => AurivoxAssetManifest.Read(Encoding.UTF8.GetBytes(text))) is not { } manifest)
            return null;
        // The underscore belongs to the match: code "s1" takes "s1_voice" but not "s10_voice".
        var ownBanks = (codes ?? []).SelectMany(code =>
            manifest.banks.Select(static bank => bank.name).Where(name => name.StartsWith(code + "_", StringComparison.Ordinal)));
        // A story's events may play from banks that don't carry its code, so the banks these
        // events depend on are added by id. Ids without a bank entry drop out.
        var banks = AurivoxAudioManager.BaseBanks.Concat(ownBanks)
            .Concat(manifest.events.Where(item => codes?.Any(code => item.name.StartsWith(code + "_", StringComparison.Ordinal)) == true)
                .SelectMany(static item => item.dependencies ?? []).Select(id => manifest.GetBankInfo(id)?.name).OfType<string>())
            .ToHashSet();
        // ToList finishes reading the set before UnionWith adds to it; a HashSet can't be
        // enumerated while it grows.
        banks.UnionWith(banks.SelectMany(name => manifest.GetBankDependenciesOfBank(name) ?? []).ToList());
        return [.. banks.Select(manifest.GetBankInfo).OfType<AurivoxSoundBankInfo>().Select(static bank => bank.RelativePath)];
    }

    /// <summary>Fetches the manifests that tell what the stories need, as far as they aren't here.</summary>
    /// <param name="progressCallback">0 to 1.</param>
    /// <param name="downloadErrorCallback">Makes the steps that are waited for before another try, such as a question to the player.</param>
    public static IEnumerator DownloadAssetManifests(IReadOnlyCollection<string>? codes, Action<float>? progressCallback, Action? finishCallback,
        Func<IEnumerator>? downloadErrorCallback)
    {
        // The list is fixed at the start, so ManifestInfo has to be known by then. Without it the
        // list is empty and finishCallback runs at once, with nothing fetched.
        var regions = Regions(codes);
        for (var i = 0; i < regions.Count; i++)
        {
            // The condition is tested before the first request, so a manifest that is already
            // readable costs no download. There is no limit on tries: the routine stays at a
            // region until its manifest is here.
            for (var pause = 1; ReadAssetManifestText(regions[i].name, regions[i].CachedManifest) is null; pause = Math.Min(2 * pause, LongestPauseSeconds))
            {
                using var request = OrvaneWebRequestWrapper.Get(regions[i].ManifestUrl);
                request.timeout = LongestAnswerSeconds;
                yield return request.SendWebRequest();
                // An answer that arrives but can't be unpacked counts as a failure and is tried
                // again.
                if (request.error is null && Keep(regions[i], request.downloadHandler.data))
                    break;
                LogUtil.Error($"[AssetCacheCleaner] DownloadAssetManifests Failed! {request.url} - {request.error}");
                // The callback's steps take the place of the pause; the timed wait is used only
                // when there is no callback or it returns null.
                yield return downloadErrorCallback?.Invoke() ?? (object)Wait.RealSeconds(pause);
            }
            // Counts finished regions, whether fetched or already here: the first of four gives
            // 0.25, the last 1.
            progressCallback?.Invoke((i + 1f) / regions.Count);
        }
        finishCallback?.Invoke();
    }

    /// <summary>Null for a manifest that isn't here or is damaged.</summary>
    public static string? ReadAssetManifestText(string region, string manifestPath) =>
        Texts.TryGetValue(region, out var kept) && kept.Path == manifestPath ? kept.Text
            : Unpack(region, manifestPath, () => PersistentFileUtil.ReadAllBytes(manifestPath));

    /// <summary>Unpacks a manifest and remembers it as the region's present one. Null for a damaged one.</summary>
    public static string? ReadAssetManifestTextFromBytes(string region, byte[] data) =>
        Unpack(region, AssetBundleLoader.ManifestInfo?.FindRegion(region)?.CachedManifest, () => data);

    /// <summary>
    /// Takes a function rather than bytes so that a failing file read is caught here as well. Only
    /// the unpacking is checked; whether the text is a valid manifest shows when a set builder
    /// parses it.
    /// </summary>
    private static string? Unpack(string region, string? path, Func<byte[]?> read)
    {
        try
        {
            if (read() is not { } packed)
                return null;
            var text = Encoding.UTF8.GetString(ZipUtil.GZipDecompress(packed));
            // The path is stored with the text because ReadAssetManifestText compares it: once the
            // region points to another manifest path, the old text no longer matches and the file
            // is read instead.
            Texts[region] = (path, text);
            return text;
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException)
        {
            LogUtil.Error($"[AssetCacheCleaner] ReadAssetManifestTextFromBytes Failed! Json Parse Error! {region} - {fault.Message}");
            return null;
        }
    }

    /// <summary>The regions of the stories and those that are always needed, as far as they are published.</summary>
    private static List<AssetRegionInfo> Regions(IReadOnlyCollection<string>? codes) =>
        [.. AlwaysKeptRegions.Concat(codes ?? []).Append(ManifestInfo.Audio).Select(name => AssetBundleLoader.ManifestInfo?.FindRegion(name)).OfType<AssetRegionInfo>()];

    /// <summary>
    /// Unpacking comes first, so damaged data never replaces a file. It also fills Texts, which is
    /// why a failed write still returns true: the set builders can work from memory in this run.
    /// </summary>
    private static bool Keep(AssetRegionInfo region, byte[] packed)
    {
        if (ReadAssetManifestTextFromBytes(region.name, packed) is null)
            return false;
        try
        {
            // The bytes are stored still packed, as Unpack expects them when it reads the file
            // back.
            SafeFile.Replace(PersistentFileUtil.GetFullPath(region.CachedManifest), packed);
        }
        catch (IOException fault)
        {
            LogUtil.Warning($"[AssetCacheCleaner] The manifest of {region.name} is kept in memory only: {fault.Message}");
        }
        return true;
    }

    /// <summary>
    /// A missing manifest and one that can't be parsed both give null, which the set builders pass
    /// on as "can't be told".
    /// </summary>
    private static T? Read<T>(AssetRegionInfo region, Func<string, T> read) where T : class
    {
        try
        {
            return ReadAssetManifestText(region.name, region.CachedManifest) is { } text ? read(text) : null;
        }
        catch (Exception fault) when (fault is InvalidDataException or System.Text.Json.JsonException)
        {
            LogUtil.Error($"[AssetCacheCleaner] The manifest of {region.name} can't be read: {fault.Message}");
            return null;
        }
    }

    /// <summary>
    /// A folder that doesn't exist yet counts as empty, where enumerating it would throw.
    /// </summary>
    private static IEnumerable<FileInfo> FilesIn(string folder) => new DirectoryInfo(PersistentFileUtil.GetFullPath(folder)) is { Exists: true } found
        ? found.EnumerateFiles("*", SearchOption.AllDirectories)
        : [];

    /// <summary>
    /// An empty set is treated like null, so it can't mark a whole folder for deletion. Paths are
    /// compared relative to the persistent folder and with forward slashes: "a\b\c" on Windows is
    /// looked up as "a/b/c".
    /// </summary>
    private static IEnumerable<FileInfo> Superfluous(string folder, IReadOnlySet<string>? kept) => kept is { Count: > 0 }
        ? FilesIn(folder).Where(file => !kept.Contains(Path.GetRelativePath(Storage.PersistentFolder, file.FullName).Replace('\\', '/')))
        : [];

    private static long SizeOf(IEnumerable<FileInfo> files) => files.Sum(static file => file.Length);

    private static void Delete(IEnumerable<FileInfo> files)
    {
        // The list is completed before the first deletion, so the folder isn't changed while it is
        // being enumerated. A file that is locked or protected is logged and left, and the rest
        // still go.
        foreach (var file in files.ToList())
            try
            {
                file.Delete();
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                LogUtil.Warning($"[AssetCacheCleaner] {file.Name} stays: {fault.Message}");
            }
        // Has to follow the deletions, because it checks which files still exist; otherwise the
        // loader would go on listing bundles that can't be opened.
        AssetBundleLoader.ForgetMissing();
    }
}
