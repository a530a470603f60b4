/*
 * Compares the game's AssetDownloader with a plain HttpClient, both fetching the same 24 files of
 * 16 MB from a local host, five at once. MakeBundles writes the files into the host's tree and
 * describes them. Each round then times FetchPlainly and Download in turn and keeps the ratio of
 * the two; the median ratio is the figure. A last download of a single file shows how much memory
 * is allocated for it. What was fetched is deleted after each round, so that the next starts from
 * nothing.
 */
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Fablet.Bench;

/// <summary>Five downloads at once, proven and in their places, against a plain client that only writes what comes, five files at once too.</summary>
public sealed class DownloadSubject : ISubject
{
    private const int Files = 24, FileBytes = 16 << 20, AtOnce = 5, Rounds = 5;

    public string Name => "downloads";

    public IEnumerable<Figure> Measure()
    {
        var earlierFolder = Storage.PersistentFolder;
        var folder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        Storage.PersistentFolder = folder;
        using var game = new HeadlessHost();
        // MakeBundles is lazy, and ToList makes it write all files now. Enumerating it anew in
        // each round would write them again within the timed part.
        var bundles = MakeBundles(Path.Combine(folder, "host")).ToList();
        var host = LocalHost.Start(folder, Path.Combine(folder, "server")).GetAwaiter().GetResult();
        AssetDownloader.BuiltInHost = host.Address;
        using var client = new HttpClient();

        // In turn, so that both meet the machine in the same mood.
        var ratios = new List<double>();
        for (var round = 0; round < Rounds; round++)
        {
            var plain = Figure.Time(() => FetchPlainly(client, host.Urls.Res!, bundles, Path.Combine(folder, "plain")));
            ratios.Add(Figure.Time(() => Download(game, bundles)) / plain);
            Directory.Delete(Path.Combine(folder, "plain"), recursive: true);
            // Without this the downloader would find the files of the round before in their
            // places.
            Directory.Delete(Path.Combine(folder, BundleInfo.Folder), recursive: true);
        }
        ratios.Sort();
        // Each file is proven and unscrambled, too. Beside a host on the same machine, quicker than any network, that is a third of the plain client's time.
        yield return new("time of downloads, to a plain client's", ratios[Rounds / 2], 1.5, "times");

        // Counts the whole process, so what the local host allocates to serve the file is in it as
        // well. Coming after the rounds, it leaves out what is allocated just once.
        var before = GC.GetTotalAllocatedBytes(precise: true);
        Download(game, bundles[..1]);
        yield return new($"allocated for a file of {FileBytes >> 20} MB", (GC.GetTotalAllocatedBytes(precise: true) - before) / 1024.0, 1024, "kB");

        host.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Storage.PersistentFolder = earlierFolder;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Seeds with the file's number, so the bytes are the same in each run. The MD5 is taken of the
    /// plain bytes, while the host's file holds the encrypted ones. One buffer serves all files,
    /// which works because each is written before the next is filled.
    /// </summary>
    private static IEnumerable<BundleInfo> MakeBundles(string tree)
    {
        var bytes = new byte[FileBytes];
        for (var i = 0; i < Files; i++)
        {
            new Random(i).NextBytes(bytes);
            var md5 = DigestUtility.MD5(bytes);
            SafeFile.Replace($"{tree}/channels/gp/res/S001/{i}_{md5}", SimpleEncryptUtil.Encrypt(bytes)!);
            yield return new BundleInfo($"{i}", "S001", md5, "", FileBytes, FileBytes, 0, 0, []);
        }
    }

    private static void FetchPlainly(HttpClient client, string address, IEnumerable<BundleInfo> bundles, string folder)
    {
        Directory.CreateDirectory(folder);
        Parallel.ForEachAsync(bundles, new ParallelOptions { MaxDegreeOfParallelism = AtOnce }, async (bundle, stop) =>
        {
            // The address is made of region, path and MD5, and has to match the names that
            // MakeBundles gives to the files.
            await using var body = await client.GetStreamAsync($"{address}/{bundle.region}/{bundle.path}_{bundle.md5}", stop);
            await using var file = File.Create(Path.Combine(folder, bundle.path));
            await body.CopyToAsync(file, stop);
            // Ours are safe from a power cut too.
            file.Flush(flushToDisk: true);
        }).GetAwaiter().GetResult();
    }

    /// <summary>
    /// Creates all jobs before Run and then steps the host until the downloader is done, as the
    /// game's frames would. The pause of a millisecond keeps this loop from taking a whole core
    /// away from the downloads. A reported error is thrown on.
    /// </summary>
    private static void Download(HeadlessHost game, IReadOnlyCollection<BundleInfo> bundles)
    {
        using var downloader = AssetDownloader.CreateDownloader(bundles.Count, AtOnce, null, (_, error) => throw new InvalidOperationException(error));
        foreach (var bundle in bundles)
            downloader.CreateBundleJob(bundle, null);
        downloader.Run();
        while (!downloader.IsCompleted)
        {
            game.Step();
            Thread.Sleep(1);
        }
    }
}
