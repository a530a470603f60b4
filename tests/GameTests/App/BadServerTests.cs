using System.Text.Json.Nodes;
using Fablet.Engine;
using Fablet.LocalServer;
using MessagePack;
using Microsoft.AspNetCore.Http;
using Quorvel;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.Loading;
using Quorvel.Scene;
using Quorvel.UI;
using Server.Models;
using Server.Models.Response;

namespace Fablet.GameTests;

/// <summary>Whatever the server does on the way into the game and into a story: the reader hears of it, and one tap goes on from there.</summary>
public sealed class BadServerTests
{
    private const string Index = "/channels/gp/config/release/manifest.1.json", Res = "/channels/gp/res/", Story = Res + "S005/";

    /// <summary>Each is asked once, however often a later one fails.</summary>
    private static readonly string[] Steps = ["/ServerInfo/FetchBaseInfoV5", "/Player/Login"];

    public enum Trouble
    {
        /// <summary>Closes the line at once.</summary>
        Stopped,

        /// <summary>Answers something else.</summary>
        Lying,

        /// <summary>Never answers.</summary>
        Silent,

        /// <summary>Begins to answer.</summary>
        Stuck,
    }

    [Theory]
    [InlineData("/ServerInfo/FetchBaseInfoV5")]
    [InlineData("/Player/Login")]
    [InlineData("/ServerInfo/FetchPlayerBaseInfoV5")]
    [InlineData("/Player/GetStories")]
    [InlineData(Index)]
    [InlineData(Res + "Base/AssetManifest")]
    [InlineData(Res + "Peripheral/AssetManifest")]
    [InlineData(Res + "Card/AssetManifest")]
    [InlineData("/shared/audio/Android/AurivoxAssetManifest")]
    [InlineData(Res + "Base/_$news")]
    public void OnTheWayIntoTheGame(string path)
    {
        using var game = new GameRun(540, 960);
        game.ReadUntil(() => game.Pages.Count > 0);
        var content = new ChangedContent(ProjectFolder.ServedContent, "Config/News", "The lamps are lit.");
        Directory.Delete(Path.Combine(game.World.Folder, "AssetManifests"), recursive: true);
        game.Pages.Clear();
        TheReaderHearsOfItAndATapGoesOnFromThere(game, path, () => game.Restart(), content.Serve);
    }

    [Theory]
    [InlineData("/Player/GetStories")]
    [InlineData(Story + "AssetManifest")]
    [InlineData(Story + "_$config$resourcelists005")]
    [InlineData(Story + "_$scenes$s005$pictures")]
    public void OnTheWayIntoAStory(string path)
    {
        using var game = new GameRun(540, 960);
        game.Reader.Story = "S005";
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        TheReaderHearsOfItAndATapGoesOnFromThere(game, path, static () => EnterStory("S005"), static _ => Task.FromResult(false));
    }

    [Fact]
    public void WhatIsDamagedOnTheDiskIsFetchedAnewWithoutAWord()
    {
        using var game = new GameRun();
        game.ReadUntil(() => game.Pages.Count > 0);
        var manifests = Directory.GetFiles(Path.Combine(game.World.Folder, "AssetManifests"), "*", SearchOption.AllDirectories);
        Array.ForEach(manifests, static file => File.WriteAllText(file, "damaged"));
        game.Pages.Clear();
        game.Restart();
        game.ReadUntil(() => game.Pages.Count > 0 || GameRun.IsTold);
        Assert.NotEmpty(game.Pages);
        Assert.DoesNotContain(manifests, static file => File.ReadAllText(file) == "damaged");
    }

    /// <summary>One trouble after the other, and then none.</summary>
    private static void TheReaderHearsOfItAndATapGoesOnFromThere(GameRun game, string path, Action begin, Func<HttpContext, Task<bool>> serve)
    {
        var (trouble, asked) = ((Trouble?)Trouble.Stopped, new List<string>());
        game.Server.Obstacle = async http => await StandInTheWay(http, path, trouble, asked) || await serve(http);
        using var impatience = new Impatience();
        begin();
        WaitForDialog(game, $"{path} {trouble}");
        var done = asked.TakeWhile(request => !request.StartsWith(path)).Intersect(Steps).ToList();
        asked.Clear();
        foreach (var next in (Trouble[])[Trouble.Lying, Trouble.Silent, Trouble.Stuck])
        {
            trouble = next;
            Impatience.Grow();
            Tap(game, "SingleOk", "DoubleOk");
            WaitForDialog(game, $"{path} {trouble}");
        }
        trouble = null;
        impatience.Dispose();
        Tap(game, "SingleOk", "DoubleOk");
        game.Reader.Enabled = true;
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.Empty(asked.Intersect(done));
    }

    /// <summary>The game starts it, and goes on without it for so long.</summary>
    [Fact]
    public void AServerThatNeverStandsIsTold()
    {
        // Any later start has asked the server before it is there.
        using var game = new GameRun(540, 960, isFirstStart: true);
        game.Reader.Enabled = false;
        var address = GameServerAddress.Current;
        GameServerAddress.Current = null;
        WaitForDialog(game, "no server");
        GameServerAddress.Current = address;
        Tap(game, "SingleOk");
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    [Fact]
    public void AnAnswerThatNobodyForesawIsTold()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        // No calendar has this day.
        game.Server.Obstacle = http => Change(game.Server, http, "/ServerInfo/FetchBaseInfoV5", static reply => ((RpServerBaseInfoModel)reply.Data!).Timestamp = long.MaxValue);
        WaitForDialog(game, "no such day");
        game.Server.Obstacle = null;
        Tap(game, "SingleOk", "DoubleOk");
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    [Theory]
    [InlineData("update", "A new version is here")]
    [InlineData("region", "Not available here")]
    [InlineData("older", "This version is older")]
    [InlineData("no content", "Version File Error")]
    public void AGameThatCantGoOnSaysWhy(string reason, string title)
    {
        using var game = new GameRun(540, 960);
        game.Server.Obstacle = http => Change(game.Server, http, reason switch
        {
            "older" => "/Player/Login",
            _ => "/ServerInfo/FetchBaseInfoV5",
        }, reply =>
        {
            switch (reason)
            {
                case "region":
                    (reply.ReturnCode, reply.Data) = (ECode.InBlockedCountryOrArea, null);
                    break;
                case "older":
                    (reply.ReturnCode, reply.Data) = (ECode.TryDowngradeError, null);
                    break;
                case "update":
                    ((RpServerBaseInfoModel)reply.Data!).NeedUpdate = true;
                    break;
                default:
                    ((RpServerBaseInfoModel)reply.Data!).AssetManifestId = -1;
                    break;
            }
        });
        WaitForDialog(game, reason);
        var status = GameLoading.Instance.Status;
        game.World.Host.Press(Key.Escape);
        game.World.Host.Run(1);
        Assert.Null(GameLoop.ExitCode);
        game.World.Host.Press(Key.Escape);
        Assert.NotNull(GameLoop.ExitCode);
        // Whatever is tapped.
        Tap(game, "SingleOk", "Cancel");
        game.World.Host.Run(3);
        Save(game, reason + " tapped");
        Assert.Contains(WindowManager.Instance!.GetParent()!.GetAllInChildren<Label>(), label => label.Text == title);
        Assert.Equal(status, GameLoading.Instance.Status);
    }

    [Fact]
    public void AStoryWaitsForRoomOnTheDisk()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        game.World.Device.FreeMegabytes = 101;
        EnterStory("S007");
        WaitForDialog(game, "full disk");
        Tap(game, "Cancel");
        game.ReadUntil(static () => GameRun.IsInLobby);
        EnterStory("S007");
        WaitForDialog(game, "full disk again");
        game.World.Device.FreeMegabytes = 10_000;
        Tap(game, "DoubleOk");
        game.Reader.Enabled = true;
        game.ReadUntil(() => game.Pages.Count > 0);
    }

    [Fact]
    public void NewContentWaitsForRoomOnTheDisk()
    {
        using var game = new GameRun(540, 960, freeMegabytes: 100);
        game.Reader.Enabled = false;
        game.Server.Obstacle = new ChangedContent(ProjectFolder.ServedContent, "Config/News", "The lamps are lit.").Serve;
        WaitForDialog(game, "full disk at the start");
        Assert.Equal(ELoadingStatus.DownloadAssets, GameLoading.Instance.Status);
        game.World.Device.FreeMegabytes = 101;
        Tap(game, "SingleOk");
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    /// <summary>Where the player pays by the megabyte.</summary>
    [Fact]
    public void ALargeDownloadAsksFirstOnAMobileNetwork()
    {
        using var game = new GameRun(540, 960, language: "fr-FR");
        game.Reader.Enabled = false;
        game.World.Device.IsMobile = true;
        var text = new char[51 << 20];
        for (var i = 0; i < text.Length; i++)
            text[i] = (char)(' ' + i * 31L * i % 90);
        var content = new ChangedContent(ProjectFolder.ServedContent, "Config/News", new string(text));
        game.Server.Obstacle = content.Serve;
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.FetchResourceManifest);
        // A server on this machine needs no network.
        GameServerAddress.Current = "http://far.example";
        WaitForDialog(game, "mobile network");
        Assert.Contains(WindowManager.Instance!.GetParent()!.GetAllInChildren<Label>(), static label => label.Text.StartsWith("51,0\u00A0Mo"));
        Tap(game, "SingleOk");
        game.ReadUntil(static () => GameRun.IsInLobby);
    }

    /// <summary>Once a week, and only when it would help.</summary>
    [Fact]
    public void OldStoriesMayGoWhenTheyTakeMuchRoom()
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        var old = Path.Combine(game.World.Folder, BundleInfo.Folder, "_$stories$s099_0");
        using (var file = File.Create(old))
            file.SetLength((1L << 30) + 1);
        game.Restart();
        game.Reader.Enabled = false;
        WaitForDialog(game, "old stories");
        Assert.Contains(WindowManager.Instance!.GetParent()!.GetAllInChildren<Label>(), static label => label.Text.StartsWith("1,0"));
        Tap(game, "DoubleOk");
        game.ReadUntil(static () => GameRun.IsInLobby);
        Assert.False(File.Exists(old));
        Assert.True(File.Exists(Path.Combine(game.World.Folder, AssetBundleLoader.GetBundleInfo("_$ui")!.RelativePath)));
    }

    /// <param name="refusals">How often the host's list comes without the story.</param>
    [Theory]
    [InlineData(3)]
    [InlineData(200)] // whoever makes it has been stopped
    public void AStoryThatIsStillBeingMadeIsWaitedFor(int refusals)
    {
        using var game = new GameRun(540, 960);
        var tree = ProjectFolder.ServedContent;
        var asked = 0;
        game.Server.Obstacle = async http =>
        {
            if (!http.Request.Path.Value!.EndsWith("manifest.1.json") || ++asked > refusals)
                return false;
            Assert.Equal(asked > 1, http.Request.Query["waitsFor"] == "S005");
            var index = JsonNode.Parse(File.ReadAllText(tree + http.Request.Path))!;
            var regions = index["regions"]!.AsArray();
            regions.Remove(regions.Single(static region => (string)region!["name"]! == "S005"));
            index["isGrowing"] = true;
            await http.Response.WriteAsync(index.ToJsonString());
            return true;
        };
        game.Reader.Story = "S005";
        game.ReadUntil(() => asked == 3);
        game.World.Host.Run(0.5f);
        Save(game, "story_is_made");
        Assert.StartsWith("Still being made", Scenes.FindFirst<UISceneLoading>()!.Object.FindDeep("Size")!.Get<Label>()!.Text);
        if (refusals > 100)
        {
            WaitForDialog(game, "story_is_not_made");
            Tap(game, "DoubleOk");
        }
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.Equal(refusals + 1, asked);
        Assert.Empty(game.World.Faults);
    }

    /// <summary>What the host had when the game was started may be gone when a story is opened.</summary>
    [Theory]
    [InlineData("AssetManifest")]
    [InlineData("_$scenes$s005$pictures")]
    public void ATapAsksForNewContentWhenTheOldIsGone(string file)
    {
        using var game = new GameRun(540, 960);
        game.Reader.Enabled = false;
        game.ReadUntil(static () => GameRun.IsInLobby);
        var isAskedAnew = false;
        game.Server.Obstacle = http =>
        {
            isAskedAnew |= http.Request.Path.Value!.EndsWith("manifest.1.json");
            var isGone = !isAskedAnew && http.Request.Path.Value.StartsWith(Story + file);
            if (isGone)
                http.Response.StatusCode = 404;
            return Task.FromResult(isGone);
        };
        EnterStory("S005");
        WaitForDialog(game, "gone " + file);
        Tap(game, "DoubleOk");
        game.Reader.Enabled = true;
        game.ReadUntil(() => game.Pages.Count > 0);
        Assert.True(isAskedAnew);
    }

    /// <summary>Changed content arrives at the next start, and nothing else does.</summary>
    [Fact]
    public void OnlyWhatHasChangedIsFetched()
    {
        using var game = new GameRun();
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.End);
        var asked = new List<string>();
        game.Server.Obstacle = http => Note(http, asked);
        game.Restart();
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.End);
        Assert.Equal(["/channels/gp/config/release/manifest.1.json"], asked.Where(static request => request.StartsWith("/channels") || request.StartsWith("/shared")));

        var content = new ChangedContent(ProjectFolder.ServedContent, "Config/News", "The lamps are lit.");
        asked.Clear();
        game.Server.Obstacle = async http => !await Note(http, asked) && await content.Serve(http);
        game.Restart();
        game.ReadUntil(static () => GameLoading.Instance.Status == ELoadingStatus.End);
        Assert.Equal("The lamps are lit.", ResourcesAsset.Load<TextAsset>("Config/News")!.Text);
        Assert.Equal(3, asked.Count(static request => request.StartsWith("/channels") || request.StartsWith("/shared")));
    }

    private static bool IsAsked => WindowManager.Instance?.GetParent()?.GetInChildren<WarningDialog>() is not null;

    private static void EnterStory(string code) => ((LobbyScene)BaseOrvaneScene.CurrentScene!).DirectEnterStory(code);

    private static void WaitForDialog(GameRun game, string name)
    {
        // The one that was answered is on its way out.
        game.World.Host.Run(0.5f);
        game.ReadUntil(static () => IsAsked);
        game.World.Host.Run(0.7f);
        Save(game, name);
    }

    private static void Save(GameRun game, string name)
    {
        Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "server"));
        game.World.Host.SavePicture(Path.Combine(AppContext.BaseDirectory, "server", name.Replace('/', '_').Trim('_') + ".png"));
    }

    private static void Tap(GameRun game, params string[] names)
    {
        var button = WindowManager.Instance!.GetParent()!.GetAllInChildren<Button>().Last(button => names.Contains(button.Name) && button.ActiveAndEnabled);
        game.World.Host.Tap(button.Object.Box.ToScreen(button.Object.Box.Area.Center));
    }

    private static async Task<bool> StandInTheWay(HttpContext http, string path, Trouble? trouble, List<string> asked)
    {
        await Note(http, asked);
        if (trouble is null || !http.Request.Path.Value!.StartsWith(path))
            return false;
        switch (trouble)
        {
            case Trouble.Stopped:
                http.Abort();
                break;
            case Trouble.Stuck:
                await http.Response.WriteAsync("{");
                await http.Response.Body.FlushAsync();
                goto case Trouble.Silent;
            case Trouble.Silent:
                await Task.Delay(Timeout.Infinite, http.RequestAborted).ContinueWith(static _ => { });
                break;
            case Trouble.Lying:
                await http.Response.WriteAsync("<html>Welcome to the hotel’s network!</html>");
                break;
        }
        return true;
    }

    private static Task<bool> Note(HttpContext http, List<string> asked)
    {
        lock (asked)
            asked.Add(http.Request.Path.Value!);
        return Task.FromResult(false);
    }

    /// <summary>The server's true reply, with something changed.</summary>
    private static async Task<bool> Change(LocalHost server, HttpContext http, string path, Action<ResponseModel> change)
    {
        if (http.Request.Path != path)
            return false;
        var body = new MemoryStream();
        await http.Request.Body.CopyToAsync(body);
        var reply = MessagePackSerializer.Deserialize<ResponseModel>(ZipUtil.GZipDecompress((await server.Game).Answer(body.ToArray())), MessagePackInitialize.Options);
        change(reply);
        http.Response.Headers["Custom-Content-Encoding"] = "msgzip";
        http.Response.Headers["Custom-Content-Type"] = "text/msgpack";
        await http.Response.Body.WriteAsync(ZipUtil.GZipCompress(MessagePackSerializer.Serialize(reply, MessagePackInitialize.Options)));
        return true;
    }

    /// <summary>No pause before another attempt.</summary>
    private sealed class Impatience : IDisposable
    {
        private readonly (TimeSpan Answer, TimeSpan Read, TimeSpan Retry) usual = AssetDownloader.Times;

        public Impatience() => AssetDownloader.Times = (usual.Answer, usual.Read, TimeSpan.FromMilliseconds(1));

        /// <summary>From now on a host may only be silent for a moment.</summary>
        public static void Grow()
        {
            OrvaneWebRequestWrapper.Second = TimeSpan.FromMilliseconds(30);
            AssetDownloader.Times = (TimeSpan.FromSeconds(0.3), TimeSpan.FromSeconds(0.3), TimeSpan.FromMilliseconds(1));
        }

        public void Dispose()
        {
            OrvaneWebRequestWrapper.Second = TimeSpan.FromSeconds(1);
            AssetDownloader.Times = usual;
        }
    }
}
