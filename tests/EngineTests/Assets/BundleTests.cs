/*
 * Writes a small bundle to a temporary file, loads it back and checks what comes out, both from a
 * whole file and from damaged ones. Save builds the bundle and hands back the checksum that
 * Bundle.Load is given. Note gathers what the engine logs, so a test can demand silence or exactly
 * one line.
 */
using System.Numerics;
using System.Text;
using Fablet.Engine;
using SkiaSharp;

namespace Fablet.EngineTests.Assets;

public sealed class BundleTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly string file = Path.GetTempFileName();
    private readonly List<string> log = [];

    /// <summary>
    /// Runs once before the first test, so that the table asset can be turned into the nested
    /// Prices type.
    /// </summary>
    static BundleTests() => ComponentTypes.Add(typeof(BundleTests).Assembly);

    public BundleTests() => Log.Written += Note;

    public void Dispose()
    {
        // Log.Written is static and would go on calling this finished test and keeping it in
        // memory.
        Log.Written -= Note;
        File.Delete(file);
        host.Dispose();
    }

    [Fact]
    public void AssetsAreFoundByTypeAndNameInAnyCase()
    {
        var crc = Save();
        // Behind other bytes, as some hosts pack them.
        File.WriteAllBytes(file, [1, 2, 3, .. File.ReadAllBytes(file)]);
        // The 3 is the number of bytes put in front, so reading begins where the bundle does.
        var bundle = Bundle.Load(file, crc, 3)!;
        // The view and the reference name their picture by the path "any/Scene"; only its last
        // part, "Scene", is looked up in the bundle.
        AssetSource.Find = (type, path) => bundle.Load(type, Path.GetFileName(path));

        var view = bundle.Load<SceneObject>("SCENE")!;
        var picture = bundle.Load<Sprite>("scene")!;
        Assert.Same(picture, view.Get<Image>()!.Sprite);
        Assert.Same(picture, bundle.Load<SpriteWrapper>("Scene")!.Sprite);
        // The stored bitmap has 4 × 2 pixels, but Size gives the authored 8 × 4.
        Assert.Equal((new Vector2(8, 4), SKColors.Red), (picture.Size, Pixel(picture)));
        Assert.Equal([3, 4], bundle.Load<Prices>("Prices")!.DataList.Select(row => row.Cost));
        Assert.Same(picture, bundle.Load<Sprite>("Other"));
        Assert.Equal(picture.Size, bundle.Load<SpriteAtlas>("Icons")!.GetSprite("red")!.Size);
        // The name exists as a view and a picture, not as a text. That gives null and, as the log
        // stays empty, no complaint.
        Assert.Null(bundle.Load<TextAsset>("scene"));

        bundle.Unload();
        Assert.Null(bundle.Load<Sprite>("scene"));
        Assert.True(picture.Alive());
        Assert.Empty(log);
    }

    [Theory]
    [InlineData("cut off")]
    [InlineData("changed")]
    [InlineData("empty")]
    [InlineData("missing")]
    [InlineData("cut off, unchecked")]
    public void ADamagedBundleIsRefusedWithOneLine(string damage)
    {
        var crc = Save();
        var bytes = File.ReadAllBytes(file);
        switch (damage)
        {
            case "changed": bytes[^1] ^= 1; break;
            case "empty": bytes = []; break;
            // Also runs for "missing", whose file is deleted after the write.
            default: bytes = bytes[..^5]; break;
        }
        File.WriteAllBytes(file, bytes);
        if (damage == "missing")
            File.Delete(file);

        // With 0 in place of the checksum, the cut must be noticed while reading the bundle
        // itself.
        Assert.Null(Bundle.Load(file, damage.EndsWith("unchecked") ? 0 : crc));
        Assert.Contains(file, Assert.Single(log));
    }

    private uint Save()
    {
        using var bitmap = new SKBitmap(4, 2);
        bitmap.Erase(SKColors.Red);
        var picture = new StoredPicture(4, 2, new Vector2(8, 4), new Vector2(0.5f), default, [bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray()]);
        var table = new TableData("Prices", ["Cost"], [new(2, ["3"]), new(3, ["4"])]);
        File.WriteAllBytes(file, BundleWriter.Write("test",
        [
            new(AssetKind.View, "Scene", "", Encoding.UTF8.GetBytes("<image sprite='any/Scene'/>")),
            new(AssetKind.Picture, "Scene", "", picture.ToBytes()),
            new(AssetKind.Table, "Prices", "Prices", table.ToBytes()),
            new(AssetKind.Atlas, "Icons", "", SpriteAtlas.Pack([("red", picture.ToBytes())])),
            new(AssetKind.Reference, "Other", "", Encoding.UTF8.GetBytes("any/Scene")),
        ], out var crc));
        return crc;
    }

    private static SKColor Pixel(Sprite sprite)
    {
        using var bitmap = SKBitmap.FromImage(sprite.Texture.Image);
        return bitmap.GetPixel(0, 0);
    }

    private void Note(LogLine line) => log.Add(line.Text);

    private sealed class Prices : EngineObject
    {
        [Field] public List<Row> DataList = [];

        public sealed class Row
        {
            [Field] public int Cost;
        }
    }
}
