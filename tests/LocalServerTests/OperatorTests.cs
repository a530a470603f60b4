using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Server.Models.Data;
using Server.Models.Request;
using Server.Models.Response;

namespace Fablet.LocalServer.Tests;

/// <summary>The server as whoever runs it for others meets it.</summary>
public sealed class OperatorTests
{
    private const UnixFileMode Others = UnixFileMode.GroupRead | UnixFileMode.GroupWrite | UnixFileMode.GroupExecute | UnixFileMode.OtherRead | UnixFileMode.OtherWrite | UnixFileMode.OtherExecute;

    /// <summary>An earlier version left the folder open. Afterwards everything in it is closed, the new and the old.</summary>
    [Fact]
    public async Task NobodyElseReadsWhatPlayersTrustItWith()
    {
        if (OperatingSystem.IsWindows())
            return;
        await using var server = await TestServer.Start();
        await server.Host.DisposeAsync();
        Directory.CreateDirectory(Path.Combine(server.DataFolder, "logs"));
        File.WriteAllText(Path.Combine(server.DataFolder, "logs", "2026-12-23.log"), "");
        foreach (var path in Everything(server).Prepend(server.DataFolder))
            File.SetUnixFileMode(path, File.GetUnixFileMode(path) | UnixFileMode.GroupRead | UnixFileMode.OtherRead);

        using (var program = new ServerProgram(server, "--push", "0"))
        {
            var game = new TestGame(server, "phone");
            await game.LogIn(program.Address);
            await game.SendTo(program.Address, game.Envelope(new RqUserEmailSendCodeModel { Email = "ada@example.org" }));
            var ticket = (RpPrepareUploadModel)(await game.SendTo(program.Address, game.Envelope(new RqPrepareUploadModel())))!.Data!;
            await game.SendTo(program.Address, game.Envelope(new RqUploadFeedbackImageModel { Token = ticket.Token, ImageBase64 = "AAAA" }));
            await game.SendTo(program.Address, game.Envelope(new RqAddItemsModel { DiamondAmount = 5, Extra = "Lantern#1" }));
            for (var copy = new FileInfo(Path.Combine(server.DataFolder, "game.db.copy")); !copy.Exists; copy.Refresh())
                await Task.Delay(10);
            var open = new List<string>();
            foreach (var path in Everything(server).Prepend(server.DataFolder))
                if ((File.GetUnixFileMode(path) & Others) != 0)
                    open.Add(path);
            Assert.Empty(open);
        }
    }

    private static IEnumerable<string> Everything(TestServer server) => Directory.EnumerateFileSystemEntries(server.DataFolder, "*", SearchOption.AllDirectories);

    /// <summary>Closed, the machine's folder for everybody would be nobody's, and a home would be lost to those whom its owner lets in.</summary>
    [Theory]
    [InlineData("game.db", UnixFileMode.StickyBit, false)]
    [InlineData("holiday.png", UnixFileMode.None, false)]
    [InlineData("running", UnixFileMode.None, true)] // a first start that came no further
    public async Task AFolderOfOthersStaysOpen(string file, UnixFileMode mark, bool isTaken)
    {
        if (OperatingSystem.IsWindows())
            return;
        await using var server = await TestServer.Start();
        await server.Host.DisposeAsync();
        Directory.Delete(server.DataFolder, recursive: true);
        Directory.CreateDirectory(server.DataFolder);
        File.WriteAllText(Path.Combine(server.DataFolder, file), "");
        File.SetUnixFileMode(server.DataFolder, File.GetUnixFileMode(server.DataFolder) | Others | mark);
        using var program = new ServerProgram(server, "--push", "0");
        Assert.Equal(isTaken, program.Address.Length > 0);
        Assert.Equal(isTaken ? UnixFileMode.None : Others, File.GetUnixFileMode(server.DataFolder) & Others);
        if (!isTaken)
            Assert.Contains(server.DataFolder, Assert.Single(program.Complaint.Trim().Split('\n')));
    }

    /// <summary>At any port: both would hand out the same numbers to different players.</summary>
    [Fact]
    public async Task ASecondServerIsRefusedByName()
    {
        await using var server = await TestServer.Start();
        using (var second = new ServerProgram(server, "--push", "0"))
        {
            Assert.Equal("", second.Address);
            Assert.Contains(server.DataFolder, second.Complaint);
        }
        await server.LogIn();
        await server.Host.DisposeAsync();
        using var next = new ServerProgram(server, "--push", "0");
        Assert.NotEqual("", next.Address);
    }

    /// <summary>Each call is as large as one may be, and nobody has logged in. The first two dawdle, which would hold up all the others for two minutes.</summary>
    [Fact]
    public async Task StrangersFillNoMemoryAndKeepNobodyWaiting()
    {
        await using var server = await TestServer.Start();
        await server.Host.DisposeAsync();
        using var program = new ServerProgram(server, "--push", "0");
        var stranger = new TestGame(server, "stranger");
        var picture = new RqUploadFeedbackImageModel { Token = "x", ImageBase64 = new string('A', 11 << 20) };
        var call = TestGame.Pack(Database.Encode(stranger.Envelope(picture)));
        var dawdlers = Task.WhenAll(Dawdle(program.Address), Dawdle(program.Address));
        var flood = Parallel.ForAsync(0, 100, new ParallelOptions { MaxDegreeOfParallelism = 40 }, async (_, cancel) =>
        {
            using var reply = await server.Client.SendAsync(TestGame.Post(program.Address, call), cancel);
        });
        var game = new TestGame(server, "phone");
        var (slowest, begun) = (TimeSpan.Zero, Stopwatch.GetTimestamp());
        while (!flood.IsCompleted)
        {
            var start = Stopwatch.GetTimestamp();
            await game.LogIn(program.Address);
            slowest = TimeSpan.FromTicks(Math.Max(slowest.Ticks, Stopwatch.GetElapsedTime(start).Ticks));
        }
        await Task.WhenAll(flood, dawdlers);
        Assert.InRange(program.Megabytes, 0, 500);
        // However busy this machine is.
        Assert.InRange(slowest, TimeSpan.Zero, Stopwatch.GetElapsedTime(begun) / 2);
    }

    /// <summary>Sends a large call, a few bytes at a time, until the server has had enough.</summary>
    private static async Task Dawdle(string address)
    {
        using var line = new TcpClient();
        await line.ConnectAsync(IPAddress.Loopback, new Uri(address).Port);
        var stream = line.GetStream();
        await stream.WriteAsync(Encoding.ASCII.GetBytes($"POST / HTTP/1.1\r\nHost: {new Uri(address).Authority}\r\nCustom-Content-Type: text/msgpack\r\nContent-Length: 9000000\r\n\r\n"));
        try
        {
            for (; ; await Task.Delay(100))
                await stream.WriteAsync(new byte[400]);
        }
        catch (IOException)
        {
            // The server has hung up.
        }
    }
}

/// <summary>The server as a program of its own, with the folder of a test server that rests.</summary>
internal sealed class ServerProgram : IDisposable
{
    private readonly Process process;

    public ServerProgram(TestServer server, params string[] options)
    {
        process = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "fablet-server"), [server.ContentFolder, server.DataFolder, "0", .. options])
            { RedirectStandardOutput = true, RedirectStandardError = true })!;
        Address = process.StandardOutput.ReadLine()?.Split(' ')[^1] ?? "";
    }

    /// <summary>Empty when it ended at once.</summary>
    public string Address { get; }

    public string Complaint => process.StandardError.ReadToEnd();

    /// <summary>The most that it has ever held.</summary>
    public long Megabytes
    {
        get
        {
            process.Refresh();
            return process.PeakWorkingSet64 >> 20;
        }
    }

    public void Kill() => process.Kill();

    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        process.Dispose();
    }
}
