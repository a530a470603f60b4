using System.Text.Json.Nodes;
using Fablet.Engine;
using Fablet.LocalServer;
using Microsoft.AspNetCore.Http;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Loading;
using Quorvel.Login;
using Quorvel.Scene;
using Quorvel.UI;

namespace Fablet.GameTests;

/// <summary>The whole game without a window, from its first scene on. A reader inside reads by itself.</summary>
internal sealed class GameRun : IDisposable
{
    /// <summary>What a first start takes out of the base pack, 40 MB. Done once for all runs, which find links to it.</summary>
    private static readonly Lazy<string> Unpacked = new(static () =>
    {
        var folder = Directory.CreateTempSubdirectory("fablet-unpacked-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        var manifest = AssetManifest.Read(File.ReadAllBytes(Path.Combine(ProjectFolder.PackagedContent, BasePack.ManifestPath)));
        using var pack = File.OpenRead(Path.Combine(ProjectFolder.PackagedContent, BasePack.PackPath));
        LocalBaseBinExtractor.BundleWriteTarget TargetOf(BundleInfo bundle) =>
            new(Path.Combine(folder, Path.GetFileName(bundle.RelativePath)), Path.Combine(folder, bundle.md5));
        LocalBaseBinExtractor.ExtractMissingBundles(pack, manifest.Bundles.DistinctBy(static bundle => bundle.md5).ToDictionary(static bundle => bundle.md5, TargetOf));
        return folder;
    });

    /// <summary>When it is played, unless a test asks for another time: on a Thursday with many offers.</summary>
    public static readonly DateTimeOffset Today = new(2031, 5, 1, 12, 0, 0, TimeSpan.Zero);

    private readonly string previousContent = Storage.PackagedFolder;
    private readonly string serverFolder = Directory.CreateTempSubdirectory("fablet-run-").FullName;

    public static bool IsInLobby => Scenes.FindFirst<UILobbyScene>() is not null && !OrvaneSceneDirector.Instance.SceneIsLoading;

    /// <param name="without">Assets or bundles that the content lacks.</param>
    /// <param name="change">Done to what the server knows.</param>
    /// <param name="clock">The server's; the game asks it for the time when it starts. By itself it goes with the device's.</param>
    /// <param name="isDebug">With the testers' tools.</param>
    /// <param name="isFirstStart">Takes the content out of the base pack, which later starts find done.</param>
    /// <param name="language">The device's; the start screen already speaks it.</param>
    public GameRun(
        int width = 270, int height = 480, string[]? without = null, int freeMegabytes = 10_000, Action<JsonNode>? change = null, TimeProvider? clock = null,
        bool isDebug = false, bool isFirstStart = false, string language = "en-GB")
    {
        World = new GameWorld(width, height);
        World.Device.FreeMegabytes = freeMegabytes;
        World.Device.DeviceLanguage = language;
        Storage.PackagedFolder = ProjectFolder.PackagedContent;
        if (without is not null)
            Remove(without);
        if (!isFirstStart)
            LayBundles();
        Server = StartServer(change, clock ?? new DeviceClock(Today) { Device = World.Device }, isDebug);
        Server.Obstacle = WaitForFirstFrame;
        Open();
    }

    public GameWorld World { get; }

    public LocalHost Server { get; }

    /// <summary>False: the host has none of its files any more.</summary>
    public bool HasContentHost
    {
        set
        {
            var tree = Path.Combine(serverFolder, "host");
            if (value)
                Directory.CreateSymbolicLink(tree, ProjectFolder.ServedContent);
            else
                Directory.Delete(tree);
        }
    }

    /// <summary>What was read, page by page; choices by their letter.</summary>
    public List<string> Pages { get; } = [];

    public AutomaticReader Reader { get; private set; } = null!;

    /// <summary>Called for every page that rests on the screen.</summary>
    public Action<ReaderPage>? OnPage { get; set; }

    /// <summary>Something tells the reader why there is no way on.</summary>
    public static bool IsTold => WindowManager.Instance?.OpeningWindow is not null || Scenes.FindRoot("StartupNotice") is not null;

    /// <summary>Starts the game anew where it was closed.</summary>
    /// <param name="folder">Another one: what the device had saved is lost.</param>
    public void Restart(string? folder = null)
    {
        World.Restart(folder);
        Open();
    }

    /// <summary>Goes on until the condition holds.</summary>
    public void ReadUntil(Func<bool> condition)
    {
        for (var seconds = 0f; seconds < 1500; seconds += 0.05f)
        {
            if (condition())
                return;
            World.Host.Step(0.05f);
            // What other threads do takes real time.
            if (GameLoading.Instance.Status < ELoadingStatus.End || StoryLoading.Instance.Status is > EStoryLoadingStatus.None and < EStoryLoadingStatus.End)
                Thread.Sleep(1);
            else
                TextEffectsSettings.Current.TypeWriterSpeed = ReadingScreen.TypingSpeed;
        }
        Assert.Fail($"The story stands still after \"{Pages.LastOrDefault()}\". {string.Join('\n', World.Faults)}");
    }

    public void ReadToTheEnd() => ReadUntil(() => StoryDirector.Instance.IsEnding() && Pages is [.., "end"]);

    public void Dispose()
    {
        World.Dispose();
        Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(serverFolder, recursive: true);
        Storage.PackagedFolder = previousContent;
    }

    /// <summary>The game's first question leaves at once, and the test has yet to say what stands in its way.</summary>
    private async Task<bool> WaitForFirstFrame(HttpContext http)
    {
        while (Time.FrameCount == 0)
            await Task.Delay(1);
        return Server.Obstacle is { } obstacle && obstacle != WaitForFirstFrame && await obstacle(http);
    }

    /// <summary>With the real stories, and a purse that stays when prices and gifts are tuned.</summary>
    private LocalHost StartServer(Action<JsonNode>? change, TimeProvider clock, bool isDebug)
    {
        var settings = JsonNode.Parse(File.ReadAllText(Path.Combine(ProjectFolder.BuiltContent, "server/settings.json")))!;
        (settings["Players"]!["Diamonds"], settings["Players"]!["Tickets"]) = (30, 5);
        change?.Invoke(settings);
        Directory.CreateDirectory(Path.Combine(serverFolder, "server"));
        File.WriteAllText(Path.Combine(serverFolder, "server/settings.json"), settings.ToJsonString());
        HasContentHost = true;
        var host = LocalHost.Start(serverFolder, Path.Combine(serverFolder, "data"), clock, isDebug: isDebug).GetAwaiter().GetResult();
        // The game's seconds pass quickly here: it wouldn't wait for the database.
        host.Game.GetAwaiter().GetResult();
        GameServerAddress.Current = host.Address;
        return host;
    }

    private void Remove(string[] paths)
    {
        var folder = Path.Combine(World.Folder, "content");
        Directory.CreateDirectory(Path.Combine(folder, "ResourcesAsset"));
        Directory.CreateSymbolicLink(Path.Combine(folder, "Audio"), Path.Combine(ProjectFolder.PackagedContent, "Audio"));
        File.CreateSymbolicLink(Path.Combine(folder, BasePack.PackPath), Path.Combine(ProjectFolder.PackagedContent, BasePack.PackPath));
        var manifest = File.ReadAllBytes(Path.Combine(ProjectFolder.PackagedContent, BasePack.ManifestPath));
        File.WriteAllBytes(Path.Combine(folder, BasePack.ManifestPath), Remove(paths, manifest));
        Storage.PackagedFolder = folder;
    }

    /// <param name="manifest">As text.</param>
    internal static byte[] Remove(string[] paths, byte[] manifest)
    {
        var root = JsonNode.Parse(manifest)!;
        var (bundles, assets) = (root["Bundles"]!.AsArray(), root["Assets"]!.AsArray());
        foreach (var asset in assets.Where(asset => paths.Contains((string)asset!["path"]!) || paths.Contains((string)bundles[(int)asset["bundle"]!]!["path"]!)).ToList())
            assets.Remove(asset);
        // Their places stay: the assets count by them.
        foreach (var bundle in bundles)
            if (paths.Contains((string)bundle!["path"]!))
                bundle["path"] = "gone";
        return System.Text.Encoding.UTF8.GetBytes(root.ToJsonString());
    }

    private void LayBundles()
    {
        var folder = Directory.CreateDirectory(Path.Combine(World.Folder, BundleInfo.Folder)).FullName;
        foreach (var bundle in Directory.GetFiles(Unpacked.Value))
            File.CreateSymbolicLink(Path.Combine(folder, Path.GetFileName(bundle)), bundle);
    }

    private void Open()
    {
        SignInProvider.Vouch = Server.SignIn;
        LogUtil.ResetThreadSafeLogging();
        LauncherScene.Open();
        var home = new SceneObject("reader");
        home.KeepAcrossScenes();
        Reader = home.Add<AutomaticReader>();
        Reader.Patience = 0.05f;
        Reader.Rested = (page, text) =>
        {
            Pages.Add(page == ReaderPage.End ? "end" : text);
            OnPage?.Invoke(page);
        };
    }
}
