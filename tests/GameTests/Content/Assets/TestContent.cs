using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel.Assets;
using Quorvel.CoreUtil;

namespace Fablet.GameTests;

/// <summary>Content as the builder lays it out, with a real host that serves it.</summary>
internal sealed class TestContent : IDisposable
{
    private const string Tree = "host/channels/gp/res";

    private readonly string folder = Directory.CreateTempSubdirectory("fablet-content-").FullName;
    private readonly List<object> regions = [];

    public TestContent()
    {
        Directory.CreateDirectory(Path.Combine(folder, Tree));
        Host = LocalHost.Start(folder, Path.Combine(folder, "server-data")).GetAwaiter().GetResult();
        AssetDownloader.BuiltInHost = Host.Address;
    }

    public LocalHost Host { get; }

    /// <summary>What comes with the program.</summary>
    public string Packaged => Path.Combine(folder, "packaged");

    public string BasePack => Path.Combine(Packaged, Quorvel.Assets.BasePack.PackPath);

    /// <summary>The list of regions, as the host has it.</summary>
    public ManifestInfo Index => ManifestInfo.Read(JsonSerializer.SerializeToUtf8Bytes(new { regions }));

    /// <summary>A region of texts, one to a bundle.</summary>
    public AssetManifest AddRegion(string region, params IEnumerable<(string Path, string Text)> texts)
    {
        var (bundles, assets) = (new List<object>(), new List<object>());
        foreach (var (path, text) in texts)
        {
            var name = "_$" + path.ToLowerInvariant().Replace('/', '$');
            var bytes = BundleWriter.Write(name, [new BundleItem(AssetKind.Text, Path.GetFileName(path), "", Encoding.UTF8.GetBytes(text))], out var crc);
            var (md5, served) = (DigestUtility.MD5(bytes), SimpleEncryptUtil.Encrypt(bytes)!);
            Write($"{Tree}/{region}/{name}_{md5}", served);
            assets.Add(new { path, bundle = bundles.Count, isRef = false });
            bundles.Add(new { path = name, region, md5, eMD5 = DigestUtility.MD5(served), size = bytes.Length, eSize = served.Length, offset = 0, crc, deps = Array.Empty<string>() });
        }
        var json = JsonSerializer.SerializeToUtf8Bytes(new { Bundles = bundles, Assets = assets });
        // Regions may well have the same number.
        Write($"{Tree}/{region}/AssetManifest.7.json.gz", ZipUtil.GZipCompress(json));
        regions.Add(new { name = region, build = 7 });
        return AssetManifest.Read(json);
    }

    /// <summary>A region comes with the program.</summary>
    public void Package(string region)
    {
        var json = ZipUtil.GZipDecompress(File.ReadAllBytes(Path.Combine(folder, Tree, region, "AssetManifest.7.json.gz")));
        Write("packaged/" + Quorvel.Assets.BasePack.ManifestPath, json);
        using var pack = new BinaryWriter(File.Create(BasePack));
        foreach (var bundle in AssetManifest.Read(json).Bundles)
        {
            pack.Write(bundle.md5);
            pack.Write((int)bundle.size);
            pack.Write(File.ReadAllBytes(Path.Combine(folder, Tree, region, $"{bundle.path}_{bundle.md5}")));
        }
    }

    public void AddSounds(params string[] banks)
    {
        var json = JsonSerializer.SerializeToUtf8Bytes(new
        {
            events = Array.Empty<object>(),
            banks = banks.Select(static (name, index) => new { name, bankId = index, md5 = "00", size = 1, includedEvents = Array.Empty<uint>() }),
        });
        Write("host/shared/audio/Android/AurivoxAssetManifest.7.json.gz", ZipUtil.GZipCompress(json));
        regions.Add(new { name = ManifestInfo.Audio, build = 7 });
    }

    public void StopHost() => Host.DisposeAsync().AsTask().GetAwaiter().GetResult();

    public void Dispose()
    {
        StopHost();
        Directory.Delete(folder, recursive: true);
    }

    private void Write(string path, byte[] bytes) => SafeFile.Replace(Path.Combine(folder, path), bytes);
}
