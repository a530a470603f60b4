using Fablet.Engine;
using Quorvel.Assets;

namespace Fablet.Content.Tests;

public sealed class PackagedAssetsTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-packaged-").FullName;
    private readonly List<string> faults = [];
    private readonly HeadlessHost host = new();

    public PackagedAssetsTests()
    {
        Write("UI/Styles.xml", "<styles><style name='big' width='500'/></styles>");
        Write("Icons/Coin.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='6'><circle cx='4' cy='3' r='3'/></svg>");
        Write("Icons/Penny.ref", "Icons/Coin\n");
        Write("UI/Basic/Purse.xml", "<button style='big' text='Pay'><image name='Coin' sprite='Icons/Coin'/></button>");
        Assert.Empty(new ContentBuilder(Path.Combine(folder, "content"), folder).Build(TextWriter.Null));
        Log.Written += Listen;
    }

    private string Packaged => Path.Combine(folder, "packaged");

    public void Dispose()
    {
        Log.Written -= Listen;
        ResourcesAsset.Reset();
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void TheGameFindsWhatTheBuilderPacked()
    {
        Assert.True(ResourcesAsset.UsePackaged(Packaged));
        var purse = ResourcesAsset.Load<Button>("UI/Basic/Purse")!;
        var coin = ResourcesAsset.Load<Sprite>("Icons/Coin")!;

        Assert.Equal((500, "Pay", coin), (purse.Box.Width, purse.Object.Find("Label")!.Get<Label>()!.Text, purse.Object.Find("Coin")!.Get<Image>()!.Sprite));
        Assert.Equal(8, coin.Size.X);
        Assert.Same(coin, ResourcesAsset.Load<Sprite>("Icons/Penny"));
        Assert.Same(purse, ResourcesAsset.Load<Button>("UI/Basic/Purse"));
        Assert.Empty(faults);
        Assert.Null(ResourcesAsset.Load<Sprite>("UI/Basic/Purse"));
        Assert.Single(faults);
    }

    [Fact]
    public void ADamagedPackIsRefusedAndSaidOnce()
    {
        var pack = Path.Combine(Packaged, BasePack.PackPath);
        var whole = File.ReadAllBytes(pack);
        File.WriteAllBytes(pack, whole[..^5]);
        Assert.False(ResourcesAsset.UsePackaged(Packaged));
        Assert.Single(faults);

        // The first bundle's own head: all the others still open.
        whole[40] ^= 0xFF;
        File.WriteAllBytes(pack, whole);
        Assert.True(ResourcesAsset.UsePackaged(Packaged));
        Assert.True(ResourcesAsset.Load<Sprite>("Icons/Coin") is null ^ ResourcesAsset.Load<Button>("UI/Basic/Purse") is null);
    }

    private void Listen(LogLine line)
    {
        if (line.Level >= LogLevel.Error)
            faults.Add(line.Text);
    }

    private void Write(string path, string text)
    {
        path = Path.Combine(folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
