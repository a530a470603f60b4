using System.IO.Compression;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text;
using MessagePack;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

/// <summary>A server with a folder and a clock of its own, and games that call it as the real one does.</summary>
internal sealed class TestServer : IAsyncDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-server-").FullName;

    private TestServer() => Directory.CreateDirectory(Path.Combine(folder, "host"));

    public TestClock Clock { get; } = new();

    public HttpClient Client { get; } = new();

    public LocalHost Host { get; private set; } = null!;

    public string DataFolder => Path.Combine(folder, "data");

    public string ContentFolder => folder;

    public static async Task<TestServer> Start(ServerSettings? settings = null, bool isDebug = false)
    {
        var server = new TestServer();
        Directory.CreateDirectory(Path.Combine(server.folder, "server"));
        File.WriteAllBytes(Path.Combine(server.folder, "server", "settings.json"),
            System.Text.Json.JsonSerializer.SerializeToUtf8Bytes(settings ?? Settings(), ServerJson.Default.ServerSettings));
        server.Host = await LocalHost.Start(server.folder, server.DataFolder, server.Clock, isDebug: isDebug, log: Assert.Fail);
        return server;
    }

    public static ServerSettings Settings() => new()
    {
        Stories = [new() { Code = "S001", Tags = ["mystery"], PlannedChapters = 3, Chapters = [new() { Languages = ["En"], Versions = [0] }, new() { Languages = ["En"], Versions = [0, 2] }] }],
        Lobby = new() { Weekly = { ["S001"] = new(2026, 12, 24) } },
        Players = new()
        {
            Diamonds = 24,
            Tickets = 5,
            ReadingPass = new() { BonusPlans = [1, 2] },
            DeletionConsent = ["DELETE"],
            Mails = [new() { Id = "welcome", Tickets = 2, Texts = { ["En"] = new() { Title = "Welcome", Text = "Come in." } } }],
            DiamondCard = new() { Id = "diamond card", Diamonds = 30, Texts = { ["En"] = new() { Title = "Your card", Text = "Here you are." } } },
            GiftCodes =
            [
                new() { Code = "LANTERN", Diamonds = 20 },
                new() { Code = "OLD", Diamonds = 20, Until = new(2026, 12, 1) },
                new() { Code = "TWICE", Coins = 5, Sharing = ERedemptionCodeSharingMode.SharedWithTimes, Uses = 2 },
                new() { Code = "FORTWO", Coins = 5, Sharing = ERedemptionCodeSharingMode.SpecifiedUsers, Players = [2] },
            ],
        },
    };

    /// <summary>As a provider fills it in when somebody has signed in there.</summary>
    public async Task<RqLoginModel> SignIn(ELoginType provider, string name)
    {
        var (id, token, _) = await Host.SignIn(provider, name);
        return new()
        {
            LoginId = id,
            LoginType = provider,
            SocialData = provider switch
            {
                ELoginType.Facebook => new FacebookData { AccessToken = token },
                ELoginType.Apple => new AppleData { IdentifyToken = Convert.ToBase64String(Encoding.UTF8.GetBytes(token)) },
                _ => new GoogleData { IdToken = token },
            },
        };
    }

    /// <summary>As after the end of the program.</summary>
    /// <param name="log">Null: nothing is worth a line.</param>
    public async Task Restart(Action<string>? log = null)
    {
        await Host.DisposeAsync();
        Host = await LocalHost.Start(folder, DataFolder, Clock, log: log ?? Assert.Fail);
    }

    public async Task<TestGame> LogIn(string device = "phone")
    {
        var game = new TestGame(this, device);
        await game.LogIn();
        return game;
    }

    public async ValueTask DisposeAsync()
    {
        await Host.DisposeAsync();
        Client.Dispose();
        Directory.Delete(folder, recursive: true);
    }
}

/// <summary>Stands still until a test moves it.</summary>
internal sealed class TestClock : TimeProvider
{
    public DateTimeOffset Now { get; set; } = new(2026, 12, 24, 18, 0, 0, TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => Now;
}

internal sealed class TestGame(TestServer server, string device)
{
    public int Player { get; set; }

    public string? Token { get; set; }

    /// <param name="address">Of another server than the test's own.</param>
    public async Task<RpLoginModel> LogIn(string? address = null)
    {
        var answer = (await SendTo(address ?? server.Host.Address, Envelope(new RqLoginModel { LoginId = device, LoginType = ELoginType.Device })))!;
        Assert.Equal(ECode.OK, answer.ReturnCode);
        var reply = Assert.IsType<RpLoginModel>(answer.Data);
        (Player, Token) = (reply.UserId, answer.Token);
        return reply;
    }

    /// <summary>The reply to a call that succeeds.</summary>
    public async Task<T> Ask<T>(RequestModelBase body) where T : ResponseModelBase
    {
        var answer = await Call(body);
        Assert.Equal((ECode.OK, null), (answer.ReturnCode, answer.Error));
        return Assert.IsType<T>(answer.Data);
    }

    public async Task<ECode> Refused(RequestModelBase body) => (await Call(body)).ReturnCode;

    public Task<ResponseModel> Call(RequestModelBase? body, string? requestId = null) => Send(Envelope(body, requestId));

    public RequestModel Envelope(RequestModelBase? body, string? requestId = null) => new()
    {
        RequestId = requestId ?? Guid.NewGuid().ToString(),
        UserId = body is RqLoginModel or RqLoginWithIDTokenModel ? 0 : Player,
        CommonData = new() { Token = Token, Device = new() { FixedDeviceId = device } },
        Data = body,
    };

    public async Task<ResponseModel> Send(RequestModel envelope) => (await SendTo(server.Host.Address, envelope))!;

    /// <summary>Null when the server ended before it had answered.</summary>
    public async Task<ResponseModel?> SendTo(string address, RequestModel envelope)
    {
        try
        {
            using var reply = await server.Client.SendAsync(Post(address, Pack(MessagePackSerializer.Serialize(envelope, MessagePackInitialize.Options))));
            Assert.True(reply.IsSuccessStatusCode, reply.StatusCode.ToString());
            using var unpacked = new GZipStream(await reply.Content.ReadAsStreamAsync(), CompressionMode.Decompress);
            var answer = MessagePackSerializer.Deserialize<ResponseModel>(unpacked, MessagePackInitialize.Options);
            Assert.Equal((envelope.RequestId, "msgzip", "text/msgpack"),
                (answer.RequestId, reply.Headers.GetValues("Custom-Content-Encoding").Single(), reply.Headers.GetValues("Custom-Content-Type").Single()));
            return answer;
        }
        catch (Exception fault) when (fault is HttpRequestException or SocketException)
        {
            return null;
        }
    }

    public static HttpRequestMessage Post(string address, byte[] body)
    {
        var request = new HttpRequestMessage(HttpMethod.Post, address + "/Some/Call?id=1") { Content = new ByteArrayContent(body) };
        request.Content.Headers.ContentType = new MediaTypeHeaderValue("binary/octet-stream");
        request.Headers.Add("Custom-Content-Type", "text/msgpack");
        return request;
    }

    public static byte[] Pack(byte[] bytes)
    {
        var packed = new MemoryStream();
        using (var target = new GZipStream(packed, CompressionLevel.Fastest))
            target.Write(bytes);
        return packed.ToArray();
    }
}
