using System.Diagnostics;
using System.Net.Sockets;
using System.Reflection;
using System.Security.Cryptography;
using SkiaSharp;

namespace Fablet.DesktopTests;

/// <summary>The real program in a real window.</summary>
public sealed class WindowTests : IDisposable
{
    private const int PatienceMilliseconds = 60_000;
    private static readonly string Game =
        typeof(WindowTests).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(entry => entry.Key == nameof(Game)).Value!;

    private readonly string folder = Directory.CreateTempSubdirectory("fablet-window-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData("")]
    [InlineData("/no/such/library")] // a machine without OpenGL
    public void TheFirstSceneShowsAndTheProgramEndsWell(string openGl)
    {
        using var display = new VirtualDisplay();
        var file = Path.Combine(folder, "window.png");
        // Other threads read the first pictures, which takes a busy machine more frames.
        for (var (frames, isBlank) = (30, true); isBlank; frames *= 5)
        {
            Assert.True(frames < 1000, "The window is blank.");
            using var game = Start(display.Name, openGl, "--screenshot", file, "--frames", $"{frames}");
            Assert.True(game.WaitForExit(PatienceMilliseconds));
            Assert.Equal(0, game.ExitCode);

            using var picture = SKBitmap.Decode(file);
            Assert.True(picture.Height > 1.6 * picture.Width, $"{picture.Width} × {picture.Height} is no portrait.");
            isBlank = picture.Pixels.Distinct().Take(100).Count() < 100;
        }
    }

    [Fact]
    public void ClosedItEndsWithinTwoSecondsAndRemembersItsPlace()
    {
        using var display = new VirtualDisplay();
        // Other work on the machine may slow one try down, but not each.
        var times = new List<long>();
        while (times.Count < 3 && !times.Exists(static time => time <= 2000))
        {
            using var game = Start(display.Name);
            // Closing is also asked of a program that is still starting, but here the window is to be open.
            Assert.False(game.WaitForExit(3000));
            var closing = Stopwatch.StartNew();
            using (Process.Start("kill", $"-TERM {game.Id}")) { }
            Assert.True(game.WaitForExit(PatienceMilliseconds));
            times.Add(closing.ElapsedMilliseconds);
            Assert.Equal(0, game.ExitCode);
        }
        Assert.Contains(times, static time => time <= 2000);
        Assert.NotEmpty(Directory.GetFiles(folder, "window.json", SearchOption.AllDirectories));
        Assert.NotEmpty(Directory.GetFiles(folder, "orvane-*.log", SearchOption.AllDirectories));
    }

    [Fact]
    public void ItBearsEverySize()
    {
        using var display = new VirtualDisplay();
        using var game = Start(display.Name);
        Assert.False(game.WaitForExit(3000));
        foreach (var (width, height) in ((uint, uint)[])[(740, 800), (400, 900), (1200, 1000), (300, 600)])
        {
            display.ResizeWindows(width, height);
            Assert.False(game.WaitForExit(700), $"It ended at {width} × {height}.");
        }
        game.Kill();
        game.WaitForExit();
    }

    /// <summary>There the player is somebody else, with the same number.</summary>
    [Fact]
    public void AGameWithAnotherServerLeavesThePlayersOwnAlone()
    {
        using var display = new VirtualDisplay();
        var home = Path.Combine(folder, "Fablet");
        Show(60);
        var saved = Files();
        // A busy machine has shown some frames before the game has anything to save.
        for (var frames = 60; !File.Exists(Path.Combine(home, "Servers", "127.0.0.1_1", "preferences.json")); frames *= 5)
        {
            Assert.True(frames < 2000, "It saves nothing.");
            Show(frames, "--server", "localhost:1");
        }
        Assert.Equal(saved, Files());
        Assert.False(File.Exists(Path.Combine(home, "Servers", "127.0.0.1_1", "device")));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(home));

        // Any page could make up a name, so no server answers to one.
        using var named = Start(display.Name, "", "--server", "games:5080");
        Assert.Contains("by its number", named.StandardError.ReadToEnd());

        void Show(int frames, params string[] options)
        {
            using var game = Start(display.Name, "", ["--screenshot", Path.Combine(folder, "window.png"), "--frames", $"{frames}", .. options]);
            Assert.True(game.WaitForExit(PatienceMilliseconds));
            Assert.Equal(0, game.ExitCode);
        }

        Dictionary<string, string> Files() => Directory.EnumerateFiles(home, "*", SearchOption.AllDirectories)
            .Where(static file => !file.Contains("Servers")).ToDictionary(static file => file, static file => Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(file))));
    }

    /// <summary>Two would overwrite each other's saves.</summary>
    [Fact]
    public void ASecondStartLeavesTheFirstAlone()
    {
        using var display = new VirtualDisplay();
        using var first = Start(display.Name);
        Assert.False(first.WaitForExit(3000));
        // One that gets stuck while it knocks keeps no other out.
        using (var stuck = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified))
        {
            stuck.Connect(new UnixDomainSocketEndPoint(Directory.GetFiles(folder, "CoreFxPipe_fablet-*").Single()));
            Assert.False(first.WaitForExit(4000));
        }
        using (var second = Start(display.Name))
        {
            Assert.Contains("open already", second.StandardError.ReadToEnd());
            Assert.True(second.WaitForExit(PatienceMilliseconds));
            Assert.Equal(0, second.ExitCode);
        }
        using (var chapter = Start(display.Name, "", "--chapter", "S001.1"))
        {
            Assert.Contains("Close its window", chapter.StandardError.ReadToEnd());
            Assert.True(chapter.WaitForExit(PatienceMilliseconds));
            Assert.Equal(1, chapter.ExitCode);
        }
        Assert.False(first.HasExited);
        first.Kill();
        first.WaitForExit();

        // A game that was killed blocks nobody.
        using var next = Start(display.Name);
        Assert.False(next.WaitForExit(3000));
        next.Kill();
        next.WaitForExit();
    }

    [Fact]
    public void WithoutADisplayItSaysHowToGetOne()
    {
        using var game = Start(display: "");
        Assert.Contains("xvfb-run", game.StandardError.ReadToEnd());
        Assert.True(game.WaitForExit(PatienceMilliseconds));
        Assert.Equal(1, game.ExitCode);
    }

    private Process Start(string display, string openGl = "", params string[] arguments)
    {
        var start = new ProcessStartInfo(Game, arguments) { RedirectStandardError = true };
        start.Environment["DISPLAY"] = display;
        start.Environment.Remove("WAYLAND_DISPLAY");
        start.Environment["XDG_DATA_HOME"] = start.Environment["TMPDIR"] = folder;
        if (openGl.Length > 0)
            start.Environment["SDL_OPENGL_LIBRARY"] = openGl;
        return Process.Start(start)!;
    }
}
