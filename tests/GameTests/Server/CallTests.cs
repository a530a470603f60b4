using System.Net;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Fablet.Engine;
using Fablet.LocalServer;
using MessagePack;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.Logging;
using Quorvel;
using Quorvel.CoreUtil;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>The game's own calls to a real server.</summary>
public sealed class CallTests : IDisposable
{
    private readonly GameWorld world = new();
    private readonly string folder = Directory.CreateTempSubdirectory("fablet-calls-").FullName;
    private readonly LocalHost host;
    private WebApplication? secure;

    public CallTests()
    {
        Directory.CreateDirectory(Path.Combine(folder, "host"));
        host = LocalHost.Start(folder, Path.Combine(folder, "data")).GetAwaiter().GetResult();
        GameServerAddress.Current = host.Address;
        MessagePackInitialize.Initialize();
        Requests.Init();
    }

    private static RequestManager Requests => RequestManager.Instance;

    public void Dispose()
    {
        secure?.DisposeAsync().AsTask().GetAwaiter().GetResult();
        host.DisposeAsync().AsTask().GetAwaiter().GetResult();
        world.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void TheFirstCallWaitsForTheServerAndTheSessionGoesOnFromThere()
    {
        GameServerAddress.Current = null;
        RpServerBaseInfoModel? info = null;
        Requests.FetchServerBaseInfo(reply => info = reply, null);
        world.Host.Step();
        GameServerAddress.Current = host.Address;
        world.WaitUntil(() => info is not null);
        Assert.Equal(host.Address, info!.VersionInfo!.GameServer!.Url);

        LogIn();
        // Sent in one frame, paid one after the other.
        var balances = new List<int>();
        for (var i = 1; i <= 5; i++)
            Requests.UpdateDiamond(i, true, reply => balances.Add(reply.AssetModule!.Diamond), () => balances.Add(-1));
        world.WaitUntil(() => balances.Count == 5);
        Assert.Equal([1, 3, 6, 10, 15], balances);
        var code = ECode.OK;
        Requests.CodeRedeem("GUESS", null, (_, refusal, _) => code = refusal);
        world.WaitUntil(() => code != ECode.OK);
        Assert.Equal(ECode.RedemptionCodeInvalid, code);
    }

    /// <summary>The player pays once, whatever the line does, and hears of one outcome.</summary>
    [Theory]
    [InlineData(LineFault.Cut)]
    [InlineData(LineFault.Silent)]
    public void AnAnswerThatNeverComesWholeEndsTheCallOnce(LineFault fault)
    {
        LogIn();
        var (paid, lost) = (new List<int>(), 0);
        Requests.UpdateDiamond(10, true, reply => paid.Add(reply.AssetModule!.Diamond), null);
        world.WaitUntil(() => paid.Count == 1);
        using (var line = new BadLine(host.Address, fault))
        {
            GameServerAddress.Current = line.Address;
            Send(new RqStoryDiamondCostModel { Amount = 4, StoryCode = "S001", ChapterIndex = 1, Extra = "3#A" }, _ => paid.Add(-1), () => lost++);
            world.WaitUntil(() => lost > 0);
        }
        GameServerAddress.Current = host.Address;
        Requests.CostDiamondInStory(4, "S001", 1, "3", "A", reply => paid.Add(reply.AssetModule!.Diamond), null);
        world.WaitUntil(() => paid.Count == 2);
        Assert.Equal((6, 1), (paid[1], lost));
    }

    [Fact]
    public void ALostSessionEndsEveryCallAndAsksThePlayer()
    {
        LogIn();
        var ended = new List<string>();
        // As after a login from elsewhere.
        Requests.GetRequestModel().CommonData!.Token = "old";
        Requests.UpdateCoin(1, true, _ => ended.Add("coins"), () => ended.Add("no coins"));
        Requests.GetAllMails(_ => ended.Add("mails"), () => ended.Add("no mails"));
        world.WaitUntil(() => ended.Count == 2);
        Assert.Equal(["no coins", "no mails"], ended.Order());
        Assert.True(RequestManager.InSessionFailedProcessing);
    }

    /// <summary>Somebody logs in while one call is under way and another still waits for its turn.</summary>
    [Theory]
    [InlineData("another device", 1, "lost", "lost")]
    [InlineData(null, 11, "5", "10")]
    public void ALoginEndsTheCallsOfAnotherPlayerAndNotHisOwn(string? device, int coinsLater, params string[] ends)
    {
        LogIn();
        // The test server lets no frame go by while a call is under way.
        Scenes.FindFirst<TestServer>()!.Object.Destroy();
        var (ended, gate) = (new List<string>(), new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously));
        host.Obstacle = async http =>
        {
            if (http.Request.Path.Value!.Contains("Coin"))
                await gate.Task;
            return false;
        };
        for (var i = 0; i < 2; i++)
            Requests.UpdateCoin(5, true, reply => ended.Add($"{reply.AssetModule!.Coin}"), () => ended.Add("lost"));
        LogIn(device);
        gate.SetResult();
        world.WaitUntil(() => ended.Count == 2);
        Assert.Equal(ends, ended);

        var coins = -1;
        Requests.UpdateCoin(1, true, reply => coins = reply.AssetModule!.Coin, null);
        world.WaitUntil(() => coins >= 0);
        Assert.Equal((coinsLater, false), (coins, RequestManager.InSessionFailedProcessing));
    }

    [Fact]
    public void FeedbackGoesOutWithItsPicturesBeforeAnybodyLogsIn()
    {
        var urls = new List<string>();
        RpPrepareUploadModel? ticket = null;
        Requests.RequestPrepareUpload(reply => ticket = reply, null);
        world.WaitUntil(() => ticket is not null);
        var token = ticket!.Token!;
        foreach (var picture in (byte[][])[[1, 2], [], [3]])
            world.Run(Requests.TryUploadOneImage(picture, token, urls.Add, (_, next) => token = next));
        Assert.Equal(2, urls.Distinct().Count());
        var isSent = false;
        Requests.SendFeedbackV2("It is too dark.", "ada@example.org", urls, FeedbackType.Default, _ => isSent = true, null);
        world.WaitUntil(() => isSent);
    }

    [Fact]
    public void AServerThatGoesToSleepAfterPayingPaysOnce()
    {
        LogIn();
        var calls = 0;
        host.Obstacle = async http =>
        {
            if (calls++ == 0)
            {
                var call = new MemoryStream();
                await http.Request.Body.CopyToAsync(call);
                (await host.Game).Answer(call.ToArray());
                http.Abort();
                return true;
            }
            http.Response.Headers["Custom-Content-Type"] = "text/msgpack";
            await http.Response.Body.WriteAsync(MessagePackSerializer.Serialize(new ResponseModel { ReturnCode = ECode.ServerNotReady }, MessagePackInitialize.Options));
            return true;
        };
        int? coins = null;
        Requests.UpdateCoin(10, true, null, () => coins = -1);
        world.WaitUntil(() => coins is not null);
        host.Obstacle = null;
        Requests.UpdateCoin(10, true, reply => coins = reply.AssetModule!.Coin, null);
        world.WaitUntil(() => coins >= 0);
        Assert.Equal(10, coins);
    }

    /// <summary>The game allows it, so servers and proxies do it.</summary>
    [Fact]
    public void AnAnswerThatWasPackedOnItsWayIsRead()
    {
        host.Obstacle = async http =>
        {
            var call = new MemoryStream();
            await http.Request.Body.CopyToAsync(call);
            http.Response.Headers["Custom-Content-Encoding"] = "msgzip";
            http.Response.Headers["Custom-Content-Type"] = "text/msgpack";
            http.Response.Headers.ContentEncoding = "gzip";
            await http.Response.Body.WriteAsync(ZipUtil.GZipCompress((await host.Game).Answer(call.ToArray())));
            return true;
        };
        LogIn();
    }

    [Fact]
    public void OnlyTheServerWithTheKeyThatWasNamedIsTalkedTo()
    {
        using var pair = RSA.Create(2048);
        using var certificate = new CertificateRequest("CN=127.0.0.1", pair, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)
            .CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        var address = StartSecureServer(certificate);
        var key = certificate.GetPublicKeyString();
        // One after the other: a connection that was good with one key isn't so with the next.
        Assert.Equal([false, true, false, false], new[] { "00", key, key.ToLowerInvariant(), null }.Select(named =>
        {
            RequestManager.GameServerInfo = new() { Url = address, SSLVerify = true, SSLCertPublicKey = named };
            bool? isReached = null;
            Send(new RqGetAllMailsModel(), _ => isReached = true, () => isReached = false);
            world.WaitUntil(() => isReached is not null);
            return isReached!.Value;
        }));
    }

    private string StartSecureServer(X509Certificate2 certificate)
    {
        var builder = WebApplication.CreateBuilder();
        builder.Logging.ClearProviders();
        builder.WebHost.ConfigureKestrel(server => server.Listen(IPAddress.Loopback, 0, port => port.UseHttps(certificate)));
        secure = builder.Build();
        secure.Run(static http =>
        {
            http.Response.Headers["Custom-Content-Type"] = "text/plain";
            return Task.CompletedTask;
        });
        secure.StartAsync().GetAwaiter().GetResult();
        return secure.Urls.First();
    }

    private void LogIn(string? device = null)
    {
        RpLoginModel? login = null;
        Requests.Login(device ?? DeviceUtil.FixedDeviceId, ELoginType.Device, null, reply => login = reply, (code, text) => Assert.Fail($"{code} {text}"));
        world.WaitUntil(() => login is not null);
        GameWorld.LogIn(login!.PlayerData);
    }

    /// <summary>Gives up after a second.</summary>
    private static void Send(RequestModelBase body, Action<ResponseModelBase?> onSuccess, Action onFailed)
    {
        var envelope = Requests.GetRequestModel();
        envelope.Data = body;
        var config = RequestManager.HttpRequest.MakeRequestConfig(CallPaths.Of(body), envelope, useGZip: true, timeout: 1, retryTimes: 0);
        Requests.StartRoutine(Requests.DoRequest(config, onSuccess, (_, _, _) => onFailed()));
    }
}
