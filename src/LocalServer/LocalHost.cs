using System.Net;
using Fablet.LocalServer.Push;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core.Features;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.FileProviders;
using MinDataRate = Microsoft.AspNetCore.Server.Kestrel.Core.MinDataRate;

namespace Fablet.LocalServer;

/// <summary>
/// The game server and the content host, at one address. GET reads the content builder's tree, whole files and
/// ranges of bytes; POST is a call of the game.
/// </summary>
public sealed class LocalHost : IAsyncDisposable
{
    /// <summary>A file beside the content, as long as the builder has stories to make. It tells the builder which story a reader waits for.</summary>
    public const string WantedStory = "wanted";

    /// <summary>One server for a folder: another would hand out the same numbers to other players.</summary>
    private const string ClaimFile = "running";

    private const int MaxRequestSize = 16 << 20;

    /// <summary>Packed or unpacked. Nearly all calls are smaller.</summary>
    private const int LargeCallFrom = 512 << 10;

    /// <summary>For which a game waits for the answer to a picture.</summary>
    private static readonly TimeSpan LargeCallLasts = TimeSpan.FromMinutes(2);

    /// <summary>Who sends a large call more slowly only keeps others from sending theirs.</summary>
    private static readonly MinDataRate LargeCallRate = new(bytesPerSecond: 32 << 10, gracePeriod: TimeSpan.FromSeconds(5));

    /// <summary>With less than this the disk counts as full.</summary>
    private const int LeastRoom = 1 << 20;

    private readonly WebApplication app;
    private readonly string dataFolder;
    private readonly bool isDebug;
    private volatile StorageTrouble trouble;
    private readonly Func<LocalHost, GameServer> open;
    private readonly Lock opening = new();

    /// <summary>Large calls come a few at a time: nobody shall fill the memory, and least of all without a login. The others pass by.</summary>
    private readonly SemaphoreSlim largeCalls = new(2);

    private FileStream? claim;
    private Task<GameServer>? game;
    private Task<PushServer?>? push;

    private LocalHost(WebApplication app, string dataFolder, bool isDebug, Func<LocalHost, GameServer> open) =>
        (this.app, this.dataFolder, this.isDebug, this.open) = (app, dataFolder, isDebug, open);

    /// <summary>Also answers calls that only developers' tools send.</summary>
    public bool IsDebug => isDebug;

    /// <summary>Such as "http://127.0.0.1:5080".</summary>
    public string Address => app.Urls.First();

    /// <summary>The addresses that the game server hands to its players.</summary>
    public AssetUrlGroupInfoModel Urls => new()
    {
        Config = Address + "/channels/gp/config/release",
        Res = Address + "/channels/gp/res",
        Audio = Address + "/shared/audio",
    };

    /// <summary>A server closes its folder to all others. So it must be new, or empty, or have been a server's before.</summary>
    public static bool CanKeepPlayersIn(string folder) => !Directory.Exists(folder) || (!PrivateFile.IsForEverybody(folder)
        && (!Directory.EnumerateFileSystemEntries(folder).Any() || File.Exists(Path.Combine(folder, ClaimFile))
            || Directory.EnumerateFiles(folder, GameServer.DatabaseFile + "*").Any()));

    /// <exception cref="IOException">The port is taken, or another server has the folder.</exception>
    /// <param name="contentFolder">What the content builder made: "host" is served, if it is there; "server" tells the game server about it.</param>
    /// <param name="dataFolder">For all that the game server remembers.</param>
    /// <param name="clock">The machine's own unless given.</param>
    /// <param name="port">0: any free one.</param>
    /// <param name="isDebug">Also answers calls that only developers' tools send.</param>
    /// <param name="log">Hears of faults, on any thread.</param>
    /// <param name="pushPorts">Where the push server may stand; the first free one counts. Null: there is none.</param>
    /// <param name="onDamage">Hears, on any thread, that the players' database was damaged: true when its copy has stepped in, false when a part is lost.</param>
    /// <param name="address">One of this machine's, at which games on others reach it. Null: only those on this machine do.</param>
    public static async Task<LocalHost> Start(
        string contentFolder, string dataFolder, TimeProvider? clock = null, int port = 0, bool isDebug = false, Action<string>? log = null, int[]? pushPorts = null,
        Action<bool>? onDamage = null, IPAddress? address = null)
    {
        PrivateFile.MakeFolder(dataFolder, log);
        var pictures = Path.GetFullPath(Path.Combine(dataFolder, Feedback.FilesFolder));
        PrivateFile.MakeFolder(pictures);
        var app = Guest.Build(port, MaxRequestSize, address);
        var host = new LocalHost(app, dataFolder, isDebug, host => host.Open(contentFolder, clock ?? TimeProvider.System, log, onDamage));
        app.Use(next => async http =>
        {
            if (host.Obstacle is null || !await host.Obstacle(http))
                await next(http);
        });
        var store = new StorePage(Path.Combine(dataFolder, "reviews.jsonl"));
        var readers = new ReadersPage(Path.Combine(contentFolder, "server", "settings.json"));
        app.Use(next => http =>
            http.Request.Path == StorePage.Path ? store.Answer(http)
            : http.Request.Path == ReadersPage.Path ? readers.Answer(http)
            : next(http));
        app.Use(next => http => HttpMethods.IsPost(http.Request.Method) ? host.Answer(http, log) : next(http));
        app.Use(next => http =>
        {
            if (http.Request.Query["waitsFor"] is [{ Length: < 20 } story])
                PassOn(story, Path.Combine(contentFolder, WantedStory), log);
            return next(http);
        });
        if (Path.GetFullPath(Path.Combine(contentFolder, "host")) is var tree && Directory.Exists(tree))
            // Bundles have no extension, and what they hold is nobody else's business.
            app.UseStaticFiles(new StaticFileOptions
            {
                FileProvider = new PhysicalFileProvider(tree),
                ContentTypeProvider = new FileExtensionContentTypeProvider(new Dictionary<string, string> { [".json"] = "application/json" }),
                ServeUnknownFileTypes = true,
                DefaultContentType = "application/octet-stream",
            });
        // Players' pictures in letters to the makers.
        app.UseStaticFiles(new StaticFileOptions
        {
            RequestPath = "/" + Feedback.FilesFolder,
            FileProvider = new PhysicalFileProvider(pictures),
            ContentTypeProvider = new FileExtensionContentTypeProvider(new Dictionary<string, string>()),
            ServeUnknownFileTypes = true,
            DefaultContentType = "application/octet-stream",
        });
        host.claim = Claim(dataFolder);
        try
        {
            await app.StartAsync().ConfigureAwait(false);
        }
        catch
        {
            await host.DisposeAsync().ConfigureAwait(false);
            throw;
        }
        // Content is there at once; the first call waits for the database.
        var first = host.Game;
        if (pushPorts is not null)
            host.push = StartPush(first, Path.Combine(dataFolder, "push.json"), pushPorts, log);
        return host;
    }

    /// <summary>The store of this machine puts this signature beside a purchase, so that the game server believes it.</summary>
    /// <param name="purchase">JSON with "productId", "purchaseToken", and for subscriptions "purchaseTime", "expiryTime" and "autoRenewing".</param>
    public async Task<string> SignPurchase(string purchase) => (await Game.ConfigureAwait(false)).SignPurchase(purchase);

    /// <summary>Stands for the providers of accounts elsewhere, and says who has signed in there.</summary>
    /// <param name="name">As the player gives it. The same name leads to the same account.</param>
    /// <returns>The account's id, a token that proves it to the game server, and until when it does (UTC).</returns>
    public async Task<(string Id, string Token, DateTime Expires)> SignIn(ELoginType provider, string name) => (await Game.ConfigureAwait(false)).SignIn(provider, name);

    /// <summary>Hears of each mail to a player: its address and its text. Any thread.</summary>
    public Action<string, string>? MailSent { get; set; }

    /// <summary>What keeps the game server from its files, as its latest call has shown.</summary>
    public StorageTrouble Trouble => trouble;

    /// <summary>For tests: sees every request first. True: it has dealt with it, in whatever way.</summary>
    internal Func<HttpContext, Task<bool>>? Obstacle { get; set; }

    /// <summary>The game server. It opens anew after a failure: when the disk was full, the player makes room and tries again.</summary>
    internal Task<GameServer> Game
    {
        get
        {
            lock (opening)
                return game = game is { IsFaulted: false } ? game : Task.Run(() => open(this));
        }
    }

    /// <summary>Where the push server stands. It is the last to start. Null: there is none.</summary>
    public async Task<string?> FindPushAddress() => push is null ? null : (await push.ConfigureAwait(false))?.Address;

    public async ValueTask DisposeAsync()
    {
        if (push is not null && await push.ConfigureAwait(false) is { } running)
            await running.DisposeAsync().ConfigureAwait(false);
        await app.DisposeAsync().ConfigureAwait(false);
        if (game is not null)
            try
            {
                (await game.ConfigureAwait(false)).Dispose();
            }
            catch (Exception)
            {
                // The game server never opened; the log has heard why.
            }
        claim?.Dispose();
    }

    /// <summary>Null where nothing can be written: calls will tell players so.</summary>
    private static FileStream? Claim(string folder)
    {
        var file = Path.Combine(folder, ClaimFile);
        try
        {
            return PrivateFile.Open(file, FileMode.OpenOrCreate, FileShare.None);
        }
        catch (IOException fault) when (File.Exists(file))
        {
            throw new IOException($"Another server keeps its players in {Path.GetFullPath(folder)}: it has to end first.", fault);
        }
        catch (UnauthorizedAccessException)
        {
            return null;
        }
    }

    private static void PassOn(string story, string file, Action<string>? log)
    {
        try
        {
            if (File.Exists(file))
                File.WriteAllText(file, story);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // The story comes all the same, only later.
            log?.Invoke($"The content builder can't hear that a reader waits for {story}: {fault.Message}");
        }
    }

    /// <summary>After the game server, for which somebody waits. Without a push server there are no messages, and games try again.</summary>
    private static async Task<PushServer?> StartPush(Task first, string file, int[] ports, Action<string>? log)
    {
        await first.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        try
        {
            return await PushServer.Start(file, ports).ConfigureAwait(false);
        }
        catch (Exception fault)
        {
            log?.Invoke($"The push server did not start: {fault.Message}");
            return null;
        }
    }

    private GameServer Open(string contentFolder, TimeProvider clock, Action<string>? log, Action<bool>? onDamage)
    {
        try
        {
            var settings = ServerSettings.Load(Path.Combine(contentFolder, "server", "settings.json"));
            var versionInfo = new VersionInfoModel { GameServer = new() { Url = Address }, AssetUrls = new() { Main = Urls } };
            return new(dataFolder, settings, versionInfo, clock, isDebug, log ?? (static _ => { }), onDamage)
            {
                MailSent = (address, text) => MailSent?.Invoke(address, text),
            };
        }
        catch (Exception fault)
        {
            log?.Invoke($"The game server did not open: {fault.Message}");
            throw;
        }
    }

    private async Task Answer(HttpContext http, Action<string>? log)
    {
        if (!IsFromGame(http.Request))
        {
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        var asked = Game;
        try
        {
            if (isDebug && int.TryParse(http.Request.Query["userId"], out var player))
            {
                AnswerDeveloper(await asked, http.Request, player);
                return;
            }
            var reply = await Answer(http, asked);
            trouble = StorageTrouble.None;
            http.Response.Headers["Custom-Content-Encoding"] = "msgzip";
            http.Response.Headers["Custom-Content-Type"] = "text/msgpack";
            http.Response.ContentLength = reply.Length;
            await http.Response.Body.WriteAsync(reply, http.RequestAborted);
        }
        catch (BadHttpRequestException fault)
        {
            http.Response.StatusCode = fault.StatusCode;
        }
        catch (OperationCanceledException)
        {
            // The game has gone away, or takes too long. What it asked for is done or not; when it asks again it hears which.
            http.Abort();
        }
        catch (Exception fault)
        {
            log?.Invoke($"A call failed: {fault}");
            trouble = TroubleOf(fault);
            http.Response.StatusCode = StatusCodes.Status500InternalServerError;
            if (Database.IsDamage(fault))
                OpenAnew(asked);
        }
    }

    private async Task<byte[]> Answer(HttpContext http, Task<GameServer> asked)
    {
        var isLarge = http.Request.ContentLength is not <= LargeCallFrom;
        if (isLarge)
        {
            http.Features.GetRequiredFeature<IHttpMinRequestBodyDataRateFeature>().MinDataRate = LargeCallRate;
            await largeCalls.WaitAsync(http.RequestAborted);
        }
        try
        {
            using var end = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted);
            end.CancelAfter(LargeCallLasts);
            var body = new MemoryStream();
            await http.Request.Body.CopyToAsync(body, end.Token);
            var call = new ArraySegment<byte>(body.GetBuffer(), 0, (int)body.Length);
            if (!isLarge && PackedCall.SizeOf(call) > LargeCallFrom)
            {
                await largeCalls.WaitAsync(http.RequestAborted);
                isLarge = true;
            }
            return (await asked).Answer(call);
        }
        finally
        {
            if (isLarge)
                largeCalls.Release();
        }
    }

    /// <summary>The next call finds the copy of what is damaged.</summary>
    private void OpenAnew(Task<GameServer> damaged)
    {
        lock (opening)
        {
            // Another call has met the same damage, and there is a new game server by now.
            if (game != damaged)
                return;
            if (damaged.IsCompletedSuccessfully)
                damaged.GetAwaiter().GetResult().Dispose();
            game = null;
        }
    }

    private StorageTrouble TroubleOf(Exception fault)
    {
        var isOfFiles = fault is UnauthorizedAccessException or SqliteException
        {
            SqliteErrorCode: SQLitePCL.raw.SQLITE_FULL or SQLitePCL.raw.SQLITE_READONLY or SQLitePCL.raw.SQLITE_CANTOPEN
                or SQLitePCL.raw.SQLITE_PERM or SQLitePCL.raw.SQLITE_IOERR,
        };
        if (!isOfFiles)
            return StorageTrouble.None;
        // The database has several names for a full disk.
        return new DriveInfo(Path.GetFullPath(dataFolder)).AvailableFreeSpace < LeastRoom ? StorageTrouble.Full : StorageTrouble.Closed;
    }

    /// <summary>Friends who don't exist, for those who build what friends bring.</summary>
    private static void AnswerDeveloper(GameServer game, HttpRequest request, int player) => game.Change((_, invitations) =>
    {
        if (request.Path == "/Invitation/AddInvitees" && int.TryParse(request.Query["count"], out var count))
            invitations.AddMadeUp(player, count);
        else if (request.Path == "/Invitation/CleanInvitees")
            invitations.Clear(player);
    });

    /// <summary>No page can send the game's own header without asking first, which nobody answers.</summary>
    private static bool IsFromGame(HttpRequest request) => request.Headers["Custom-Content-Type"] == "text/msgpack" && !Guest.IsFromPage(request);
}
