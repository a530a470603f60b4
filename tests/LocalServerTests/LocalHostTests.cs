using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text.Json;

namespace Fablet.LocalServer.Tests;

public sealed class LocalHostTests : IAsyncLifetime
{
    private const string Form = "application/x-www-form-urlencoded";

    private readonly string folder = Directory.CreateTempSubdirectory("fablet-host-").FullName;
    private readonly HttpClient client = new();
    private LocalHost host = null!;

    public async ValueTask InitializeAsync()
    {
        Directory.CreateDirectory(Path.Combine(folder, "host/channels/gp/res/S001"));
        File.WriteAllText(Path.Combine(folder, "host/channels/gp/res/S001/_$scenes$s001_77"), "0123456789");
        File.WriteAllText(Path.Combine(folder, "secret"), "nobody's business");
        host = await LocalHost.Start(folder, Path.Combine(folder, "data"));
    }

    public async ValueTask DisposeAsync()
    {
        await host.DisposeAsync();
        client.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData(null, null, HttpStatusCode.OK, "0123456789")]
    [InlineData(4L, 9L, HttpStatusCode.PartialContent, "456789")]
    [InlineData(4L, null, HttpStatusCode.PartialContent, "456789")]
    [InlineData(10L, 12L, HttpStatusCode.RequestedRangeNotSatisfiable, "")]
    public async Task ServesWholeBundlesAndTheRestOfOne(long? from, long? to, HttpStatusCode status, string bytes)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, $"{host.Urls.Res}/S001/{Uri.EscapeDataString("_$scenes$s001_77")}");
        request.Headers.Range = from is null ? null : new RangeHeaderValue(from, to);
        using var answer = await client.SendAsync(request);
        Assert.Equal((status, bytes), (answer.StatusCode, await answer.Content.ReadAsStringAsync()));
    }

    [Fact]
    public async Task ThoseWhoMakeStoriesHearWhichOneIsWaitedFor()
    {
        var wanted = Path.Combine(folder, LocalHost.WantedStory);
        await client.GetAsync(host.Urls.Config + "/manifest.1.json?waitsFor=S004");
        Assert.False(File.Exists(wanted), "Nobody makes any.");
        File.WriteAllText(wanted, "");
        await client.GetAsync(host.Urls.Config + "/manifest.1.json?waitsFor=S004");
        Assert.Equal("S004", File.ReadAllText(wanted));
    }

    /// <summary>From its own page, but from no other that may be open in the browser.</summary>
    [Theory]
    [InlineData(null, "stars=4&words=Brave+keeper", HttpStatusCode.OK, "Brave keeper")]
    [InlineData(null, "stars=9", HttpStatusCode.OK, null)]
    [InlineData("http://elsewhere.example", "stars=1", HttpStatusCode.Forbidden, null)]
    [InlineData("http://10.0.0.7:5080", "stars=5&words=From+the+sofa", HttpStatusCode.OK, "From the sofa", Form, "10.0.0.7:5080")]
    [InlineData("http://made-up.example", "stars=1", HttpStatusCode.Forbidden, null, Form, "made-up.example")]
    [InlineData(null, "--x\r\nhalf a form", HttpStatusCode.BadRequest, null, "multipart/form-data; boundary=x")]
    public async Task TheStoresPageTakesReviews(string? origin, string form, HttpStatusCode status, string? words, string type = Form, string? calledAs = null)
    {
        var page = host.Address + "/store/apps/details?id=com.quorvelgame.fablet";
        Assert.Contains("<form", await client.GetStringAsync(page));
        var request = new HttpRequestMessage(HttpMethod.Post, page) { Content = new StringContent(form, MediaTypeHeaderValue.Parse(type)) };
        request.Headers.Add("Origin", origin ?? host.Address);
        request.Headers.Host = calledAs;
        using var answer = await client.SendAsync(request);
        Assert.Equal(status, answer.StatusCode);
        var file = Path.Combine(folder, "data/reviews.jsonl");
        Assert.Equal(words, File.Exists(file) ? JsonDocument.Parse(File.ReadLines(file).Single()).RootElement.GetProperty("Words").GetString() : null);
    }

    [Fact]
    public async Task ReadersHearOfTheCodesThatAreForAll()
    {
        Directory.CreateDirectory(Path.Combine(folder, "server"));
        File.WriteAllText(Path.Combine(folder, "server/settings.json"), """
            { "Players": { "GiftCodes": [{ "Code": "LANTERN" }, { "Code": "ONCE", "Sharing": "AnySingleUser" }, { "Code": "OLD", "Until": "2026-01-01" }] } }
            """);
        var page = await client.GetStringAsync(host.Address + "/readers");
        Assert.Contains("LANTERN", page);
        Assert.DoesNotContain("ONCE", page);
        Assert.DoesNotContain("OLD", page);
    }

    [Theory]
    [InlineData("/../secret")]
    [InlineData("/..%2fsecret")]
    [InlineData("/%2e%2e/secret")]
    public async Task NothingOutsideOfTheTreeIsServed(string path)
    {
        // A client of the library would tidy the path up before it goes out.
        using var line = new TcpClient();
        await line.ConnectAsync(IPAddress.Loopback, new Uri(host.Address).Port);
        await line.GetStream().WriteAsync(System.Text.Encoding.ASCII.GetBytes($"GET {path} HTTP/1.1\r\nHost: here\r\nConnection: close\r\n\r\n"));
        var answer = await new StreamReader(line.GetStream()).ReadToEndAsync();
        Assert.StartsWith("HTTP/1.1 4", answer);
        Assert.DoesNotContain("business", answer);
    }
}
