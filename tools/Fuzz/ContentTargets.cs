using System.Text;
using System.Text.Json;
using Fablet.Engine;
using Quorvel.Assets;
using Quorvel.Aurivox;
using Quorvel.UserData;
using SkiaSharp;
using static Fablet.Fuzz.Target;

namespace Fablet.Fuzz;

/// <summary>What the game downloads, and its own files.</summary>
internal static class ContentTargets
{
    private const string Regions = """{"regions":[{"name":"Base","build":7},{"name":"S001","build":12}],"isGrowing":true}""";

    private const string Manifest = """
        {"Bundles":[{"path":"ui/a","region":"Base","md5":"00ff","eMD5":"ff00","size":10,"eSize":10,"offset":2,"crc":5,"deps":["ui/b"]}],
         "Assets":[{"path":"UI/A/View","bundle":0,"isRef":true}]}
        """;

    private const string Sounds = """
        {"events":[{"name":"Play_Sea","eventId":3,"dependencies":[9]}],"banks":[{"name":"Common","bankId":9,"md5":"00ff","size":10,"includedEvents":[3]}]}
        """;

    private static readonly string BundleFile = Path.Combine(Path.GetTempPath(), $"fablet-fuzz-{Environment.ProcessId}");

    private static readonly (Type Type, string Name)[] Items =
        [(typeof(TextAsset), "words"), (typeof(Sprite), "lamp"), (typeof(SpriteAtlas), "icons"), (typeof(AnimationClips), "pulse"), (typeof(SceneObject), "view")];

    public static IEnumerable<Target> All =>
    [
        new("List of regions", Encoding.UTF8.GetBytes(Regions), static input => Reads<InvalidDataException>(() => ManifestInfo.Read(input))),
        new("Asset manifest", Encoding.UTF8.GetBytes(Manifest), static input => Reads<InvalidDataException>(() => AssetManifest.Read(input))),
        new("Sound manifest", Encoding.UTF8.GetBytes(Sounds), static input => Reads<JsonException>(() => AurivoxAssetManifest.Read(input).GetBankDependenciesOfBank("Common"))),
        new("Sound bank", SampleBank(), static input => Reads<IOException>(() => Reads<InvalidDataException>(() => SoundBank.Read(input)))),
        new("Bundle", SampleBundle(), static input => LoadAll(input)),
        new("Picture", SamplePicture(), static input => PictureFile.Decode(input, 1 << 20) is not null),
        new("Save file", SampleSave(), static input => Reads<InvalidDataException>(() => new SaveDocument(input).Get("Time", 0L))),
        new("Text", "<b>A</b> <color=red>lamp <size=30>by</size></color> <link=x>the<br>sea</link> <sprite name=a>"u8.ToArray(), static input =>
            RichText.Parse(Encoding.UTF8.GetString(input)) is { Spans: { Count: > 0 } spans, Text.Length: var length } && spans[^1].End != length
                ? throw new FindingException("has letters without a look") : true),
    ];

    private static byte[] SampleBank()
    {
        var sound = new BankSound(1, SoundBus.Effects, "OggS"u8.ToArray());
        return new SoundBank("Common", [sound], [new BankMusic(2, 3, new Dictionary<uint, uint> { [4] = 1 })], [new BankEvent(5, SoundAction.Play, 1)]).ToBytes();
    }

    private static byte[] SampleSave()
    {
        var save = new SaveDocument();
        save.Put("Time", 5L);
        save.Put("Data", [1, 2, 3]);
        return save.ToBytes();
    }

    private static byte[] SamplePicture()
    {
        using var picture = SKImage.Create(new SKImageInfo(2, 2));
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    private static byte[] SampleBundle()
    {
        var stored = new StoredPicture(2, 2, new(2, 2), new(0.5f, 0.5f), default, [SamplePicture()]).ToBytes();
        return BundleWriter.Write("fuzz",
        [
            new(AssetKind.Text, "words", "", "The sea."u8.ToArray()),
            new(AssetKind.Picture, "lamp", "", stored),
            new(AssetKind.Atlas, "icons", "", SpriteAtlas.Pack([("lamp", stored)])),
            new(AssetKind.Clips, "pulse", "", """<clips><clip name="in" length="1"/></clips>"""u8.ToArray()),
            new(AssetKind.View, "view", "", """<view><object name="a"><Image color="#fff"/></object></view>"""u8.ToArray()),
        ], out _);
    }

    private static bool LoadAll(byte[] input)
    {
        File.WriteAllBytes(BundleFile, input);
        try
        {
            if (Bundle.Load(BundleFile) is not { } bundle)
                return false;
            foreach (var (type, name) in Items)
                bundle.Load(type, name);
            return true;
        }
        finally
        {
            File.Delete(BundleFile);
        }
    }
}
