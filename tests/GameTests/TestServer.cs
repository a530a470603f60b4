using System.Diagnostics;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel;
using Quorvel.Login;
using Quorvel.UserData;
using Server.Models;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>
/// Answers the calls of a game that a test has set up by hand: the player whom the game knows is the server's, too, with the same balances.
/// While an answer is on its way the game's clock stands still, however slow the machine is.
/// </summary>
internal sealed class TestServer : Component
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private static readonly Lazy<string> Folder = new(static () =>
    {
        var folder = Directory.CreateTempSubdirectory("fablet-server-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        return folder;
    });

    private static readonly Lazy<LocalHost> Host = new(static () =>
    {
        Directory.CreateDirectory(Path.Combine(Folder.Value, "server"));
        File.WriteAllText(Path.Combine(Folder.Value, "server", "settings.json"),
            """{ "Stories": [{ "Code": "S001" }, { "Code": "S002" }, { "Code": "D001" }, { "Code": "D002" }, { "Code": "D003" }], "Players": { "DeletionConsent": ["DELETE"], "Mails": [{ "Id": "tickets", "Tickets": 5, "Texts": { "En": { "Title": "For the road", "Text": "Five tickets." } } }], "GiftCodes": [{ "Code": "LANTERN", "Diamonds": 20, "Tickets": 1, "Sharing": "Shared" }] } }""");
        var host = LocalHost.Start(Folder.Value, DataFolder).GetAwaiter().GetResult();
        host.MailSent = DeviceMail.Receive;
        return host;
    });

    private static readonly Dictionary<(GameServer, int), string> Others = [];

    /// <summary>Where it keeps what it was sent.</summary>
    public static string DataFolder => Path.Combine(Folder.Value, "data");

    /// <summary>For the store, which the server believes.</summary>
    public static Task<string> SignPurchase(string purchase) => Host.Value.SignPurchase(purchase);

    /// <summary>For the providers of accounts, which the server believes. Games that are set up by hand are years ahead of it.</summary>
    public static async Task<(string Id, string Token, DateTime Expires)> SignIn(ELoginType provider, string name)
    {
        var (id, token, _) = await Host.Value.SignIn(provider, name).ConfigureAwait(false);
        return (id, token, DateTime.MaxValue);
    }

    /// <summary>The server can't ask the store about purchases.</summary>
    public static bool IsStoreAway { set => Host.Value.Game.GetAwaiter().GetResult().IsStoreAway = value; }

    /// <summary>Until it is disposed of, the server does what it is asked, but the line breaks before the game hears of it.</summary>
    /// <param name="host">Of a whole game; without it the one behind games that are set up by hand.</param>
    public static IDisposable LoseReplies(LocalHost? host = null) => Break(host ?? Host.Value, isHeard: true);

    /// <summary>Until it is disposed of, the server hears nothing.</summary>
    public static IDisposable LoseCalls() => Break(Host.Value, isHeard: false);

    private static Repair Break(LocalHost host, bool isHeard)
    {
        host.Obstacle = async http =>
        {
            if (http.Request.Method != "POST")
                return false;
            var call = new MemoryStream();
            await http.Request.Body.CopyToAsync(call);
            if (isHeard)
                (await host.Game).Answer(call.ToArray());
            http.Abort();
            return true;
        };
        return new Repair(host);
    }

    private sealed class Repair(LocalHost host) : IDisposable
    {
        public void Dispose() => host.Obstacle = null;
    }

    /// <summary>A call of another player, who has a game of his own somewhere.</summary>
    /// <param name="host">As in <see cref="LoseReplies"/>.</param>
    public static ResponseModelBase? Ask(SimplePlayerModel player, RequestModelBase request, LocalHost? host = null)
    {
        var game = (host ?? Host.Value).Game.GetAwaiter().GetResult();
        if (!Others.TryGetValue((game, player.UserId), out var token))
            Others[(game, player.UserId)] = token = game.Adopt(player);
        return game.Answer(new RequestModel { RequestId = Guid.NewGuid().ToString("N"), UserId = player.UserId, CommonData = new() { Token = token }, Data = request }).Data;
    }

    /// <summary>For games that log in themselves. The server then knows the players by what they do.</summary>
    public static void Connect()
    {
        GameServerAddress.Current = Host.Value.Address;
        RequestManager.GameServerInfo = new() { Url = Host.Value.Address };
    }

    /// <summary>Nothing is started before the first call.</summary>
    public static void Begin()
    {
        MessagePackInitialize.Initialize();
        GameServerAddress.Current = null;
        SignInProvider.Vouch = SignIn;
        var home = new SceneObject(nameof(TestServer));
        home.KeepAcrossScenes();
        home.Add<TestServer>();
    }

    protected override void OnLateUpdate()
    {
        if (!RequestManager.IsInstanceExist)
            return;
        var requests = RequestManager.Instance;
        if (requests.PendingCount > 0 && GameServerAddress.Current is null && PlayerDataManager.Instance.IsValid())
        {
            requests.GetRequestModel().CommonData!.Token = Host.Value.Game.GetAwaiter().GetResult().Adopt(PlayerDataManager.Instance.ConvertToSimple());
            GameServerAddress.Current = Host.Value.Address;
        }
        for (var wait = Stopwatch.StartNew(); requests.IsExchanging && wait.Elapsed < Patience;)
            Thread.Sleep(1);
    }
}
