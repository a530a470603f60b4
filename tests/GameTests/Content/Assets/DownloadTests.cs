using System.Diagnostics;
using System.Text.Json;
using Fablet.Engine;
using Quorvel.Assets;
using Quorvel.Aurivox;
using Server.Models.Response;

namespace Fablet.GameTests;

public sealed class DownloadTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestContent content = new();
    private readonly (TimeSpan, TimeSpan, TimeSpan) times = AssetDownloader.Times;
    private readonly List<string> errors = [];
    private readonly BundleInfo bundle;
    private AssetDownloader? downloader;

    public DownloadTests()
    {
        AssetDownloader.Times = (TimeSpan.FromSeconds(5), TimeSpan.FromSeconds(0.3), TimeSpan.FromMilliseconds(10));
        bundle = content.AddRegion("S001", ("Stories/One", new string('x', 300_000))).Bundles[0];
    }

    private string Path => System.IO.Path.Combine(world.Folder, bundle.RelativePath);

    public void Dispose()
    {
        downloader?.Dispose();
        AssetDownloader.Times = times;
        content.Dispose();
        world.Dispose();
    }

    [Theory]
    [InlineData(LineFault.None, 0, 0)]
    [InlineData(LineFault.Cut, 1, 0, 150_000)]
    [InlineData(LineFault.Silent, 0, 0, 150_000)]
    [InlineData(LineFault.WrongByte, 0, 0, 0)]
    public void WhateverTheLineDoesTheFileIsRight(LineFault fault, int pauses, params int[] starts)
    {
        using var line = Through(fault);
        Download();

        Assert.Equal(pauses, errors.Count);
        Assert.Equal(starts, line.Starts.Select(static start => start / 10_000 * 10_000).Select(static start => (int)start));
        AssertIsThere();
    }

    [Fact]
    public void AHostWithoutRangesSendsTheWholeFileAgain()
    {
        using var line = Through(LineFault.Cut, LineFault.NoRanges);
        Download();
        Assert.Equal(2, line.Starts.Count);
        AssertIsThere();
    }

    [Fact]
    public void WhatCannotBeProvenIsGivenUpAndLeavesNothing()
    {
        using var line = Through(Enumerable.Repeat(LineFault.WrongByte, 20));
        Download(maxErrors: 2);
        // Each try of the player's is a few attempts.
        Assert.Equal((2, 8), (errors.Count, line.Starts.Count));
        Assert.Contains("digest mismatch", errors[0]);
        Assert.Empty(Directory.GetFiles(System.IO.Path.GetDirectoryName(Path)!));
    }

    [Fact]
    public void WhenTheHostIsGoneTheOtherOneTakesOver()
    {
        AssetDownloader.AssetUrlsInfo = new AssetUrlsInfoModel { Main = new() { Res = "http://127.0.0.1:9" }, Fallback = content.Host.Urls, FallbackRetryTimes = 2 };
        Download();
        Assert.Equal(2, errors.Count);
        AssertIsThere();
    }

    [Fact]
    public void AKilledDownloadGoesOnWhereItWas()
    {
        using (var stuck = Through(LineFault.Silent))
        {
            using var game = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, ["--download", world.Folder, stuck.Address, bundle.region, bundle.path, bundle.md5, $"{bundle.size}"]))!;
            world.WaitUntil(() => new FileInfo(Path + ".downloading") is { Exists: true, Length: >= 150_000 });
            game.Kill();
            game.WaitForExit();
        }
        Assert.False(File.Exists(Path));

        using var line = Through(LineFault.None);
        Download();
        Assert.True(Assert.Single(line.Starts) >= 150_000);
        AssertIsThere();
    }

    /// <summary>Whatever byte was the last to arrive.</summary>
    [Fact]
    public void ADownloadGoesOnFromAnyByte()
    {
        Download();
        var whole = File.ReadAllBytes(Path);
        var chance = new Random(27);
        foreach (var here in (int[])[1, whole.Length - 1, .. Enumerable.Range(0, 30).Select(_ => chance.Next(whole.Length))])
        {
            downloader!.Dispose();
            File.Delete(Path);
            File.WriteAllBytes(Path + ".downloading", whole[..here]);
            using var line = Through();
            Download();
            Assert.Equal([here], line.Starts);
            Assert.Equal(whole, File.ReadAllBytes(Path));
        }
    }

    [Fact]
    public void WhatIsHereIsNotFetchedAgain()
    {
        Download();
        using var line = Through();
        // As if the file had come another way while its download had only begun.
        File.WriteAllBytes(Path + ".downloading", [1]);
        var calls = 0;
        Download(onFile: () => calls++);
        Assert.Equal((0, 1, 0L, 1f), (line.Starts.Count, calls, downloader!.TotalDownloadSize, downloader.Progress));
        AssertIsThere();

        // A damaged file is fetched again.
        File.WriteAllBytes(Path, new byte[bundle.size]);
        Download();
        AssertIsThere();
    }

    [Fact]
    public void TwoBatchesShareAFile()
    {
        using var line = Through(LineFault.Silent);
        var (first, second) = (0, 0);
        using var other = AssetDownloader.CreateDownloader(1, 5, () => first++, null);
        other.CreateBundleJob(bundle, null);
        other.Run();
        world.WaitUntil(() => !line.Starts.IsEmpty);
        Download(onFile: () => second++);
        world.WaitUntil(() => first == 1);
        // The first one alone has asked, twice.
        Assert.Equal((1, 2), (second, line.Starts.Count));
    }

    [Fact]
    public void ABatchThatTakesAFileOverTellsHowFarItIs()
    {
        using var line = Through(LineFault.Silent, LineFault.Silent);
        using var other = AssetDownloader.CreateDownloader(1, 5, null, null);
        other.CreateBundleJob(bundle, null);
        other.Run();
        world.WaitUntil(() => !line.Starts.IsEmpty);
        downloader = AssetDownloader.CreateDownloader(1, 5, null, null);
        downloader.CreateBundleJob(bundle, null);
        world.Run(downloader.Prepare());
        downloader.Run();
        other.Stop();
        world.WaitUntil(() => downloader.Progress is > 0 and < 1);
    }

    [Fact]
    public void AStoppedBatchSaysNothingMore()
    {
        using var line = Through(LineFault.Silent);
        downloader = AssetDownloader.CreateDownloader(1, 5, () => errors.Add("finished"), (_, error) => errors.Add(error));
        downloader.CreateBundleJob(bundle, () => errors.Add("file"));
        downloader.Run();
        world.WaitUntil(() => !line.Starts.IsEmpty);
        downloader.Stop();
        // Its file is free for the next one.
        Download();
        Assert.Empty(errors);
        AssertIsThere();
    }

    /// <summary>Whoever hears that there is nothing to fetch puts the batch away within the same frame.</summary>
    [Fact]
    public void FilesThatAreThereAreToldOfBeforeTheBatchMayGo()
    {
        Download();
        var told = 0;
        using (var batch = AssetDownloader.CreateDownloader(1, 5, null, null))
        {
            batch.CreateBundleJob(bundle, () => told++);
            var preparation = batch.Prepare();
            Assert.True(preparation.MoveNext());
            Assert.True(SpinWait.SpinUntil(() => preparation.Current is Task { IsCompleted: true }, 5000));
            Assert.False(preparation.MoveNext());
            Assert.True(batch.HasAll);
        }
        world.Host.Step();
        Assert.Equal(1, told);
    }

    [Fact]
    public void AFullDiskIsTold()
    {
        if (!File.Exists("/dev/full"))
            return;
        var handler = PersistentFileUtil.OnDiskFull;
        var told = 0;
        PersistentFileUtil.OnDiskFull = () => told++;
        try
        {
            Directory.CreateDirectory(System.IO.Path.GetDirectoryName(Path)!);
            File.CreateSymbolicLink(Path + ".downloading", "/dev/full");
            Download(maxErrors: 1);
        }
        finally
        {
            PersistentFileUtil.OnDiskFull = handler;
        }
        Assert.Equal((1, 1), (told, errors.Count));
    }

    /// <summary>Whoever asked for the sounds hears of it and can ask again.</summary>
    [Theory]
    [InlineData("""{"events":[null]}""")]
    [InlineData("""{"banks":[null]}""")]
    [InlineData("""{"banks":null}""")]
    public void ASoundManifestWithGapsIsNone(string json) =>
        Assert.Throws<JsonException>(() => AurivoxAssetManifest.Read(System.Text.Encoding.UTF8.GetBytes(json)));

    [Theory]
    [InlineData("../../outside")]
    [InlineData("a/../../ResourcesAsset2/outside")]
    [InlineData("/../../../etc/outside")]
    public void NothingIsWrittenOutsideOfTheContentFolder(string path)
    {
        var json = $$"""{"Bundles":[{"path":"{{path}}","region":"S001","md5":"1","eMD5":"1","size":1,"eSize":1}],"Assets":[]}""";
        Assert.Throws<InvalidDataException>(() => AssetManifest.Read(System.Text.Encoding.UTF8.GetBytes(json)));

        downloader = AssetDownloader.CreateDownloader(1, 1, null, null);
        downloader.CreateAudioJob("Android", new AurivoxSoundBankInfo { name = "/../../" + path, md5 = "1", size = 1 }, null);
        Assert.Single(world.Faults);
        world.Run(downloader.Prepare());
        Assert.Equal(0, downloader.TotalDownloadSize);
    }

    /// <summary>For the test that kills it. Does not return.</summary>
    internal static void DownloadForever(string folder, string host, string region, string path, string md5, long size)
    {
        Storage.PersistentFolder = folder;
        AssetDownloader.BuiltInHost = host;
        using var game = new HeadlessHost();
        var downloader = AssetDownloader.CreateDownloader(1, 1, null, null);
        downloader.CreateBundleJob(new BundleInfo(path, region, md5, "", size, size, 0, 0, []), null);
        downloader.Run();
        while (true)
        {
            game.Step();
            Thread.Sleep(5);
        }
    }

    private BadLine Through(params IEnumerable<LineFault> faults)
    {
        var line = new BadLine(content.Host.Address, faults);
        AssetDownloader.BuiltInHost = line.Address;
        return line;
    }

    /// <summary>Fetches the bundle as the start-up does; the player tries again after each failure.</summary>
    private void Download(int maxErrors = int.MaxValue, Action? onFile = null)
    {
        var isOver = false;
        downloader?.Dispose();
        downloader = AssetDownloader.CreateDownloader(1, 5, () => isOver = true, (_, error) =>
        {
            errors.Add(error);
            if (errors.Count < maxErrors)
                downloader!.Resume();
            else
                isOver = true;
        });
        downloader.CreateBundleJob(bundle, onFile);
        world.Run(downloader.Prepare());
        downloader.Run();
        world.WaitUntil(() => isOver);
    }

    private void AssertIsThere()
    {
        Assert.Equal(bundle.md5, DigestUtility.Md5File(Path));
        Assert.Single(Directory.GetFiles(System.IO.Path.GetDirectoryName(Path)!));
    }
}
