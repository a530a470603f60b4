using System.Text;
using Fablet.Engine;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Config;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

public sealed class AssetLoadingTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestContent content = new();

    public void Dispose()
    {
        content.Dispose();
        world.Dispose();
    }

    [Fact]
    public void DownloadsReplaceWhatCameWithTheProgramUntilTheyAreDeleted()
    {
        content.AddRegion("Base", ("Settings/Tip", "old"), ("Settings/Other", "same"));
        content.Package("Base");
        Assert.True(ResourcesAsset.UsePackaged(content.Packaged));
        Assert.Equal("old", Text("Settings/Tip"));

        var newer = content.AddRegion("Base", ("Settings/Tip", "new"), ("Settings/Added", "here"));
        AssetBundleLoader.AddAssets(newer);
        Assert.Equal(("old", null), (Text("Settings/Tip"), Text("Settings/Added")));
        Download(newer);
        Assert.Equal(("new", "here", "same"), (Text("Settings/Tip"), Text("Settings/Added"), Text("Settings/Other")));

        AssetCacheCleaner.DeleteAll();
        Assert.Equal(("old", null, "same"), (Text("Settings/Tip"), Text("Settings/Added"), Text("Settings/Other")));
    }

    [Fact]
    public void MergedManifestsLeadToTheLaterOfTwoBundles()
    {
        var merged = AssetManifest.MergeManifests([content.AddRegion("Base", ("A/One", "1"), ("A/Two", "2")), content.AddRegion("Card", ("A/One", "new"))]);
        Assert.Equal(["Card", "Base"], ((string[])["A/One", "A/Two"]).Select(path => merged.GetBundleInfo(merged.GetAssetInfo(path)!.bundle)!.region));
    }

    [Fact]
    public void AStorysFiguresAreFoundWithoutTheRestOfTheContent()
    {
        var manifest = content.AddRegion("S001", ("Stories/S001/Figures/Bob", "his coat"));
        Download(manifest);
        AssetBundleLoader.Reset();
        var list = new { manifest.Bundles, Assets = manifest.Assets.Select(static (asset, index) => new { asset.path, bundle = index }) };
        SafeFile.Replace(Path.Combine(content.Packaged, "CharacterBundles/ResourcesAsset/Android/S001.TotalAssetManifest.json"),
            System.Text.Json.JsonSerializer.SerializeToUtf8Bytes(list));
        var previous = Storage.PackagedFolder;
        Storage.PackagedFolder = content.Packaged;
        ResourcesAsset.Source = CharacterAssetLoader.LoadAsset;
        Assert.Equal("his coat", ResourcesAsset.Load<TextAsset>("Stories/S001/Figures/Bob")?.Text);
        Assert.Null(ResourcesAsset.Load("Stories/S002/Figures/Bob"));
        Storage.PackagedFolder = previous;
    }

    [Theory]
    [InlineData("S001_Bob", "S001_Bob")]
    [InlineData("S001_Bob_Young_Old", "S001_Bob_Young")]
    public void AFigureIsFoundByTheNameOfItsCatalogue(string name, string file) =>
        Assert.Equal($"Stories/CharacterConfig/S001/{file}.cfg", ResourcesRoute.CharConfig(name));

    [Theory]
    [InlineData("UI#Common", "UI/TextureAtlas/TA_Common@1.0", null)]
    [InlineData("Char#S001_Main", "Stories/TextureAtlas/S001/TA_S001_Main@1.0", null)]
    [InlineData("Mini#S001_Desk", "Stories/TextureAtlas/MiniGame/S001/TA_S001_Desk@1.0", null)]
    [InlineData("Pet#Cat", null, "Pet#Cat - SpriteAtlas's tag is NOT recognizable!")]
    [InlineData("Common", null, "Common - SpriteAtlas's tag is NOT valid! [AtlasType#AtlasName]")]
    public void AnAtlasIsLookedForByItsTag(string tag, string? path, string? fault)
    {
        string? asked = null;
        ResourcesAsset.Source = (_, place) =>
        {
            asked = place;
            return null;
        };
        List<SpriteAtlas?> answers = [];
        SpriteAtlasProxy.AtlasRequested(tag, answers.Add);
        Assert.Equal((path, 1), (asked, answers.Count));
        if (fault is not null)
            Assert.Equal([fault], world.Faults);
    }

    [Fact]
    public void TheBasePackIsTakenOutOnceAndAgainWhereFilesAreMissing()
    {
        var manifest = content.AddRegion("Base", ("A/One", "1"), ("A/Two", "2"), ("A/Three", "3"));
        content.Package("Base");
        Assert.Equal((3, ""), Extract(manifest));
        foreach (var bundle in manifest.Bundles)
            Assert.Equal(bundle.md5, DigestUtility.Md5File(PersistentFileUtil.GetFullPath(bundle.RelativePath)));
        Assert.Empty(LocalBaseBinExtractor.FindMissingBundles(manifest));

        PersistentFileUtil.Delete(manifest.Bundles[1].RelativePath);
        Assert.Equal((1, ""), Extract(manifest));
        Assert.Equal(3, Directory.GetFiles(Path.Combine(world.Folder, "ResourcesAsset")).Length);
    }

    [Fact]
    public void WhatWasTakenOutIsReadFromThePackAgainOnceItsFileIsDeleted()
    {
        var manifest = content.AddRegion("Base", ("A/One", "1"));
        content.Package("Base");
        Assert.True(ResourcesAsset.UsePackaged(content.Packaged));
        Extract(manifest);
        Assert.NotNull(AssetBundleLoader.LoadBundle(manifest.Bundles[0].path));
        AssetCacheCleaner.DeleteAll();
        Assert.Equal("1", Text("A/One"));
    }

    [Theory]
    [InlineData("cut", "Unexpected EOF while extracting")]
    [InlineData("without the last", "does not contain all missing bundles")]
    [InlineData("wrong byte", "is damaged")]
    [InlineData("wrong length", "is damaged")]
    public void ADamagedBasePackLeavesNothing(string damage, string reason)
    {
        var manifest = content.AddRegion("Base", ("A/One", "1"), ("A/Two", "2"));
        content.Package("Base");
        var pack = File.ReadAllBytes(content.BasePack);
        var last = pack.Length - (int)manifest.Bundles[1].size;
        switch (damage)
        {
            case "cut": pack = pack[..^1]; break;
            case "without the last": pack = pack[..(last - 5)]; break;
            case "wrong byte": pack[^1] ^= 1; break;
            case "wrong length": pack[last - 1] = 0xFF; break;
        }
        File.WriteAllBytes(content.BasePack, pack);
        Assert.Contains(reason, Extract(manifest).Error);
        Assert.Empty(Directory.GetFiles(Path.Combine(world.Folder, "ResourcesAsset")));
    }

    [Fact]
    public void AKeptStoryOpensOfflineAfterCleaning()
    {
        string[] regions = ["Base", "Card", "Peripheral", "S001", "S002"];
        var manifests = regions.Select(region => content.AddRegion(region, ($"Stories/{region}/Script", region))).ToList();
        content.AddSounds("Init", "S001_SFX", "S002_SFX");
        AssetBundleLoader.ManifestInfo = content.Index;
        manifests.ForEach(Download);
        foreach (var bank in (string[])["Init", "S001_SFX", "S002_SFX"])
            SafeFile.Replace(PersistentFileUtil.GetFullPath($"Audio/SoundBanks/Aurivox_{bank}_00.bnk"), "x");
        SafeFile.Replace(PersistentFileUtil.GetFullPath("ResourcesAsset/_$old_1.downloading"), "half");
        world.Run(AssetCacheCleaner.DownloadAssetManifests(["S001", "S002"], null, null, null));
        // As after a start, with what is on the disk.
        AssetBundleLoader.RemoteAssetManifests.Clear();

        Assert.Equal(0, AssetCacheCleaner.GetTotalSizeExcept(null, null, null));
        var kept = AssetCacheCleaner.GetAssetManifestSet(["S001"]);
        var bundles = AssetCacheCleaner.GetResourcesAssetSet(["S001"]);
        var banks = AssetCacheCleaner.GetSoundBankSet(["S001"]);
        var (all, superfluous) = (AssetCacheCleaner.GetTotalSize(), AssetCacheCleaner.GetTotalSizeExcept(kept, bundles, banks));
        AssetCacheCleaner.DeleteAllExcept(kept, bundles, banks);
        Assert.Equal(all - superfluous, AssetCacheCleaner.GetTotalSize());

        content.StopHost();
        Assert.Equal(["Base", "Card", "Peripheral", "S001", null], regions.Select(region => Text($"Stories/{region}/Script")));
        Assert.Equal(["Aurivox_Init_00.bnk", "Aurivox_S001_SFX_00.bnk"], Directory.GetFiles(Path.Combine(world.Folder, "Audio/SoundBanks")).Select(Path.GetFileName).Order());
        // What S001 needs is known without the host, with the same build number as all others.
        Assert.Equal(5, Directory.GetFiles(Path.Combine(world.Folder, "AssetManifests"), "*", SearchOption.AllDirectories).Length);
    }

    /// <summary>The page behind the question is locked meanwhile.</summary>
    [Fact]
    public void WhileTheHostIsSilentThePlayerIsAskedBeforeCleaning()
    {
        content.AddRegion("S003", ("Stories/S003/Script", "1"));
        AssetBundleLoader.ManifestInfo = content.Index;
        using var line = new BadLine(content.Host.Address, LineFault.Silent);
        AssetDownloader.BuiltInHost = line.Address;
        var isAsked = false;
        OrvaneWebRequestWrapper.Second = TimeSpan.FromMilliseconds(5);
        try
        {
            var cleaning = AssetCacheCleaner.DownloadAssetManifests(["S003"], null, null, () =>
            {
                isAsked = true;
                AssetDownloader.BuiltInHost = content.Host.Address;
                return Array.Empty<object>().GetEnumerator();
            });
            world.Run(cleaning);
        }
        finally
        {
            OrvaneWebRequestWrapper.Second = TimeSpan.FromSeconds(1);
        }
        Assert.True(isAsked);
    }

    [Fact]
    public void AnotherBuildsManifestIsNotTakenForThePresentOne()
    {
        content.AddRegion("Base", ("A/One", "1"));
        AssetBundleLoader.ManifestInfo = content.Index;
        var present = content.Index.FindRegion("Base")!.CachedManifest;
        foreach (var path in (string[])["another", present])
            SafeFile.Replace(PersistentFileUtil.GetFullPath(path), ZipUtil.GZipCompress(Encoding.UTF8.GetBytes(path)));
        foreach (var path in (string[])["another", present])
            Assert.Equal(path, AssetCacheCleaner.ReadAssetManifestText("Base", path));
    }

    [Fact]
    public void OfManyAssetsTheLeastUsedGoAndTheYoungStay()
    {
        var cache = new Cache<TextAsset>(4);
        var asset = new TextAsset([]);
        for (var i = 0; i < 5; i++)
            cache.Add($"{i}", asset);
        cache.Get("0");
        cache.ClearCache();
        Assert.Equal(5, cache.Count);
        world.Device.Elapsed += 10_000;
        cache.ClearCache();
        Assert.Equal([true, false, false, true, true], Enumerable.Range(0, 5).Select(i => cache.Get($"{i}") is not null));

        cache.SetRate(0.2f);
        cache.Add("5", asset);
        Assert.Null(cache.Get("5"));
        cache.SetLimit(5);
        cache.Add("6", asset);
        Assert.NotNull(cache.Get("6"));
    }

    private static string? Text(string path) => AssetBundleLoader.LoadAsset<TextAsset>(path)?.Text;

    /// <returns>How many bundles were missing, and what went wrong.</returns>
    private (int Count, string Error) Extract(AssetManifest manifest)
    {
        var (targets, previous) = (LocalBaseBinExtractor.FindMissingBundles(manifest), Storage.PackagedFolder);
        Storage.PackagedFolder = content.Packaged;
        var task = StreamingAssetsUtil.StartExtractLocalBaseTask(BasePack.PackPath, [.. targets.Keys], [.. targets.Values.Select(target => target.FinalFullPath)],
            [.. targets.Values.Select(target => target.TempFullPath)]);
        Storage.PackagedFolder = previous;
        var (success, error) = (false, "");
        world.WaitUntil(() => StreamingAssetsUtil.TryGetExtractLocalBaseTaskState(task, out var completed, out success, out _, out _, out _, out error) && completed);
        StreamingAssetsUtil.CleanupExtractLocalBaseTask(task);
        Assert.Equal(success, error.Length == 0);
        return (targets.Count, error);
    }

    private void Download(AssetManifest manifest)
    {
        AssetBundleLoader.AddAssets(manifest);
        var isOver = false;
        using var downloader = AssetDownloader.CreateDownloader(manifest.Bundles.Count, 5, () => isOver = true, null);
        foreach (var bundle in manifest.Bundles)
            downloader.CreateBundleJob(bundle, () => AssetBundleLoader.AddDownloaded(bundle));
        downloader.Run();
        world.WaitUntil(() => isOver);
    }
}
