/*
 * Runs the real launcher against a local server with made-up stories, and measures the Discover
 * page as it switches, rests and scrolls. Measure prepares a temporary folder, starts the server
 * on it, opens the launcher and steps the host until the page is there. Meanwhile ServeCovers puts
 * itself before the source of assets, so that the stories get a drawn cover. The figures share one
 * page and one host, and each starts from the state that the one before has left. The counts in
 * loads are read at the end, after all passes.
 */
using System.Diagnostics;
using System.Text.Json;
using Fablet.Content;
using Fablet.Engine;
using Fablet.LocalServer;
using Quorvel;
using Quorvel.Assets;
using Quorvel.Scene;
using Quorvel.UI;
using SkiaSharp;

namespace Fablet.Bench;

/// <summary>The Discover page with 300 stories while a finger moves it from end to end, in the window of a small screen. Most of its frames must be on time.</summary>
public sealed class LobbySubject : ISubject
{
    /// <summary>
    /// 300 stories at 30 to a row make ten rows.
    /// </summary>
    private const int Stories = 300, PerRow = 30, Passes = 3, Frames = 120, Visits = 15;

    /// <summary>
    /// Weak, so that this table keeps no cover alive: a cover stays shared only while something
    /// else holds its sprite.
    /// </summary>
    private readonly Dictionary<string, WeakReference<Sprite>> covers = [];
    /// <summary>
    /// How often each path had to be made into a sprite. A second load means that the sprite had
    /// been collected in between.
    /// </summary>
    private readonly Dictionary<string, int> loads = [];
    private readonly StoredPicture cover = MakeCover();
    /// <summary>
    /// The function that ServeCovers has installed, kept to recognise it when asked again.
    /// </summary>
    private Func<Type, string, EngineObject?>? serve;

    public string Name => "lobby";

    public IEnumerable<Figure> Measure()
    {
        var folder = Directory.CreateTempSubdirectory("fablet-bench-").FullName;
        Storage.PersistentFolder = folder;
        Storage.PackagedFolder = ProjectFolder.PackagedContent;
        // The settings have to be on disk and the link in place before the server starts on this
        // folder, and its address must be known before the launcher opens.
        WriteSettings(folder);
        Directory.CreateSymbolicLink(Path.Combine(folder, "host"), ProjectFolder.ServedContent);
        var server = LocalHost.Start(folder, Path.Combine(folder, "data")).GetAwaiter().GetResult();
        GameServerAddress.Current = server.Address;
        using var host = new HeadlessHost(720, 1280);
        host.ShowFrames();
        LauncherScene.Open();
        // The page appears only after the launcher has talked to the server, which works in real
        // time. So every step is followed by a short sleep that gives the server its turn.
        while (Scenes.FindFirst<UIPageDiscoverView>() is null)
        {
            // Asked before every step, because the source of assets may not be set yet in the
            // first ones.
            ServeCovers();
            host.Step(0.05f);
            Thread.Sleep(1);
        }
        host.Run(2);
        WindowManager.Instance!.DestroyAllWindow();
        host.Run(1);

        var view = Scenes.FindFirst<UIPageDiscoverView>()!;
        yield return new("the library's first 300 stories", Figure.Time(() =>
        {
            TamberEventManager.Raise(new SwitchToLibraryEvent());
            host.Step();
        }), 100);
        yield return new("another tag", Figure.Time(() =>
        {
            view.OnTab("mystery");
            host.Step();
        }), 100);
        // The first times mostly measure the compiler, which players don't have.
        yield return new("the page anew, as after each visit of a story's page", Figure.Time(() =>
        {
            view.RefreshPage();
            host.Step();
        }, Visits), 100);
        view.Object.GetInChildren<UITapBar>()!.ToggleSort(0);
        host.Run(1);
        yield return new("a frame in which nothing moves", Figure.Time(() => host.Step(), Frames), 1);

        var page = view.Object.FindDeep("Discover")!.Get<ScrollView>()!;
        var times = new List<double>();
        // Passes count from 1, so there is one element more and the first stays zero.
        var memory = new long[Passes + 1];
        for (var pass = 1; pass <= Passes; pass++)
        {
            // Both ends are included: 121 frames a pass and 363 in all, from position 1 down to
            // exactly 0.
            for (var way = 0; way <= Frames; way++)
            {
                page.VerticalPosition = 1 - way / (float)Frames;
                times.Add(Figure.Time(() => host.Step()));
            }
            // Without a collection the figure would hold garbage that merely hasn't been cleared
            // yet. Finalizers are awaited because native memory may be released only there. The
            // shift by 20 turns bytes into megabytes.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            memory[pass] = Process.GetCurrentProcess().PrivateMemorySize64 >> 20;
        }
        times.Sort();
        // A screen shows 60 frames a second: nearly each has to be ready within 17 ms. A machine that is shared with others can miss it on some days.
        yield return new("a frame, the median", times[times.Count / 2], 12);
        // Of 363 sorted times this is the one at index 359, so three frames may be slower without
        // changing the figure.
        yield return new("99 of 100 frames", times[times.Count * 99 / 100], 17);
        yield return new("covers that were loaded", loads.Count, Stories, "");
        // The worst cover decides: a single one that was dropped and made again gives 2, which is
        // over the limit.
        yield return new("times that a cover was loaded", loads.Values.Max(), 1, "");
        yield return new("memory, third pass against first", memory[Passes] - memory[1], 40, "MB");
        SimpleSingletons.DestroyAll();
        server.DisposeAsync().AsTask().GetAwaiter().GetResult();
    }

    private static void WriteSettings(string folder)
    {
        var settings = ServerSettings.Load(Path.Combine(ProjectFolder.BuiltContent, "server/settings.json"));
        // Gives T001 to T300. ServeCovers makes its cards with the same pattern, and Find knows
        // the covers by the T in their path, so the three have to change together.
        var codes = Enumerable.Range(1, Stories).Select(static number => $"T{number:000}").ToList();
        settings.Stories.AddRange(codes.Select(static code =>
            new StorySettings { Code = code, Tags = ["mystery"], Chapters = [new() { Languages = ["En"], Versions = [0] }] }));
        settings.Lobby.Rows.Clear();
        // The 300 codes become row0 to row9. A row names its list by Category, so both have to use
        // the same key.
        foreach (var (row, index) in codes.Chunk(PerRow).Select(static (row, index) => (row, index)))
        {
            settings.Lobby.Lists[$"row{index}"] = [.. row];
            settings.Lobby.Rows.Add(new() { Kind = "CategoryTypes", Category = $"row{index}" });
        }
        Directory.CreateDirectory(Path.Combine(folder, "server"));
        File.WriteAllBytes(Path.Combine(folder, "server/settings.json"), JsonSerializer.SerializeToUtf8Bytes(settings, ServerJson.Default.ServerSettings));
    }

    /// <summary>Covers as large as real ones. As long as somebody shows one it is shared, as a bundle would share it.</summary>
    private void ServeCovers()
    {
        // Does nothing while there is no source to wrap, or when the present one is already ours;
        // wrapping that again would only make a chain.
        if (ResourcesAsset.Source is not { } source || source == serve)
            return;
        // Find keeps the earlier source in its closure and passes on whatever isn't a cover.
        ResourcesAsset.Source = serve = Find;
        foreach (var number in Enumerable.Range(1, Stories))
            CardsConfig.Instance.Cards.Add(new() { Code = $"T{number:000}", NormalStatus = { Status = CardsConfig.EStatus.Available } });
        CardsConfig.Instance.Init();

        EngineObject? Find(Type type, string path)
        {
            if (type != typeof(Sprite) || !path.StartsWith("Cards/Normal/T"))
                return source(type, path);
            // Both can fail: the path may be new, or its sprite may have been collected. Either
            // way a new sprite is made and counted.
            if (covers.TryGetValue(path, out var known) && known.TryGetTarget(out var sprite))
                return sprite;
            loads[path] = loads.GetValueOrDefault(path) + 1;
            covers[path] = new(sprite = cover.ToSprite(path));
            return sprite;
        }
    }

    private static StoredPicture MakeCover()
    {
        using var bitmap = new SKBitmap(600, 800);
        using (var canvas = new SKCanvas(bitmap))
        using (var paint = new SKPaint { IsAntialias = true })
            for (var i = 0; i < 60; i++)
            {
                paint.Color = new SKColor((byte)(i * 4), (byte)(255 - i * 3), (byte)(90 + i));
                canvas.DrawCircle(i * 37 % 600, i * 71 % 800, 160 - i * 2, paint);
            }
        var strips = new List<ReadOnlyMemory<byte>>();
        // The picture is handed over as strips from top to bottom, each encoded by itself. The
        // last one is shorter when 800 isn't a multiple of the strip's height.
        for (var top = 0; top < 800; top += StoredPicture.StripHeight)
        {
            using var strip = new SKBitmap();
            bitmap.ExtractSubset(strip, SKRectI.Create(0, top, 600, Math.Min(StoredPicture.StripHeight, 800 - top)));
            using var data = strip.Encode(SKEncodedImageFormat.Webp, 90);
            strips.Add(data.ToArray());
        }
        return new(600, 800, new(600, 800), new(0.5f, 0.5f), default, strips);
    }
}
