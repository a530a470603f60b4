using Quorvel;
using SkiaSharp;

namespace Fablet.GameTests;

public sealed class WebRequestTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly TestContent content = new();

    public void Dispose()
    {
        content.Dispose();
        world.Dispose();
    }

    [Theory]
    [InlineData("manifest", LineFault.None, 200, "")]
    [InlineData("nothing", LineFault.None, 404, "http")]
    [InlineData("manifest", LineFault.Cut, 200, "network")]
    [InlineData("manifest", LineFault.Silent, 200, "network")]
    [InlineData("gone", LineFault.None, 0, "network")]
    public void EveryRequestEndsAndSaysHow(string what, LineFault fault, int code, string error)
    {
        content.AddRegion("S001", ("Stories/One", "1"));
        using var line = new BadLine(content.Host.Address, fault);
        var address = what == "gone" ? "http://127.0.0.1:9" : line.Address;
        using var request = OrvaneWebRequestWrapper.Get($"{address}/channels/gp/res/S001/{(what == "manifest" ? "AssetManifest.7.json.gz" : "none")}");
        request.timeout = 1;
        request.SendWebRequest();
        world.WaitUntil(() => request.isDone);
        Assert.Equal((code, error == "http", error == "network", error == ""), ((int)request.responseCode, request.isHttpError, request.isNetworkError, request.error is null));
        Assert.Equal(error == "", request.downloadHandler.data.Length > 0);
    }

    [Fact]
    public void AnAbortedRequestEndsAtOnce()
    {
        content.AddRegion("S001", ("Stories/One", "1"));
        using var line = new BadLine(content.Host.Address, LineFault.Silent);
        using var request = OrvaneWebRequestWrapper.Get($"{line.Address}/channels/gp/res/S001/AssetManifest.7.json.gz");
        request.SendWebRequest();
        world.WaitUntil(() => request.downloadedBytes > 0);
        request.Abort();
        world.WaitUntil(() => request.isDone);
        Assert.Equal((true, "Request aborted"), (request.isNetworkError, request.error));
    }

    /// <summary>Packed it is a few kilobytes.</summary>
    [Theory]
    [InlineData(64, true)]
    [InlineData(4097, false)]
    public void APictureFromTheWebCannotFillTheMemory(int side, bool shows)
    {
        using var bitmap = new SKBitmap(side, side, SKColorType.Gray8, SKAlphaType.Opaque);
        using var file = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        Assert.Equal(shows, new DownloadedBody(file.ToArray()).texture is not null);
    }

    [Theory]
    [InlineData("")]
    [InlineData("<html>Please log in.</html>")]
    public void WhatIsNoPictureIsNone(string page) => Assert.Null(new DownloadedBody(System.Text.Encoding.UTF8.GetBytes(page)).texture);

    /// <summary>0 = the view shows something else. It does so while the picture is on its way, and goes on when none comes.</summary>
    [Theory]
    [InlineData("picture", "0 64", "64")]
    [InlineData("text", "0 0", "0 0")]
    public void APictureFromTheWebIsFetchedOnce(string what, string first, string second)
    {
        using var bitmap = new SKBitmap(64, 64);
        using var file = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        content.Host.Obstacle = async http =>
        {
            await http.Response.Body.WriteAsync(what == "picture" ? file.ToArray() : "no picture"u8.ToArray());
            return true;
        };
        Assert.Equal([first, second], new[] { Ask(), Ask() });

        string Ask()
        {
            var shown = new List<int>();
            world.Run(RequestManager.Instance.RequestUserAvatar(content.Host.Address + "/face", picture => shown.Add(picture.Width), () => shown.Add(0)));
            return string.Join(' ', shown);
        }
    }

    [Fact]
    public void ThisMachineIsReachedWithoutProxyAndNetwork()
    {
        content.AddRegion("S001", ("Stories/One", "1"));
        var usual = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new System.Net.WebProxy("http://127.0.0.1:9");
        try
        {
            using var request = OrvaneWebRequestWrapper.Get($"{content.Host.Address}/channels/gp/res/S001/AssetManifest.7.json.gz");
            request.SendWebRequest();
            world.WaitUntil(() => request.isDone);
            Assert.Null(request.error);
            using var tooLong = OrvaneWebRequestWrapper.Get(request.url);
            tooLong.limit = request.downloadHandler.data.Length - 1;
            tooLong.SendWebRequest();
            world.WaitUntil(() => tooLong.isDone);
            Assert.True(tooLong.isNetworkError);
        }
        finally
        {
            HttpClient.DefaultProxy = usual;
        }
    }
}
