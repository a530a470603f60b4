using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.RegularExpressions;

namespace Fablet.GameTests;

public enum LineFault
{
    None,

    /// <summary>The host never hears which part is wanted.</summary>
    NoRanges,

    /// <summary>Ends in the middle of the body.</summary>
    Cut,

    /// <summary>Says nothing more from the middle of the body on.</summary>
    Silent,

    /// <summary>One byte arrives as another.</summary>
    WrongByte,
}

/// <summary>Stands between the game and a content host, and does to each answer what the test wants.</summary>
internal sealed partial class BadLine : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly int port;
    private readonly ConcurrentQueue<LineFault> faults;

    /// <param name="faults">One for each request; later ones go through.</param>
    public BadLine(string host, params IEnumerable<LineFault> faults)
    {
        port = new Uri(host).Port;
        this.faults = new(faults);
        listener.Start();
        _ = Accept();
    }

    public string Address => $"http://127.0.0.1:{((IPEndPoint)listener.LocalEndpoint).Port}";

    /// <summary>First byte wanted, of each request.</summary>
    public ConcurrentQueue<long> Starts { get; } = [];

    public void Dispose() => listener.Dispose();

    [GeneratedRegex(@"Range: bytes=(\d+)-\d+\r\n")]
    private static partial Regex RangeHeader { get; }

    [GeneratedRegex(@"Content-Length: (\d+)\r\n")]
    private static partial Regex LengthHeader { get; }

    private async Task Accept()
    {
        try
        {
            while (true)
                _ = Answer(await listener.AcceptTcpClientAsync());
        }
        catch (Exception fault) when (fault is SocketException or ObjectDisposedException) { }
    }

    private async Task Answer(TcpClient game)
    {
        using var closing = game;
        var fault = faults.TryDequeue(out var next) ? next : LineFault.None;
        var request = await ReadHead(game.GetStream());
        Starts.Enqueue(RangeHeader.Match(request) is { Success: true } range ? long.Parse(range.Groups[1].Value) : 0);
        if (fault == LineFault.NoRanges)
            request = RangeHeader.Replace(request, "");

        using var host = new TcpClient("127.0.0.1", port);
        await host.GetStream().WriteAsync(Encoding.ASCII.GetBytes(request.Replace("\r\n\r\n", "\r\nConnection: close\r\n\r\n")));
        if (LengthHeader.Match(request) is { Success: true } length)
        {
            var question = new byte[int.Parse(length.Groups[1].Value)];
            await game.GetStream().ReadExactlyAsync(question);
            await host.GetStream().WriteAsync(question);
        }
        await game.GetStream().WriteAsync(Encoding.ASCII.GetBytes(await ReadHead(host.GetStream())));
        var body = new MemoryStream();
        await host.GetStream().CopyToAsync(body);
        var bytes = body.ToArray();
        if (fault == LineFault.WrongByte)
            bytes[^1] ^= 1;
        await game.GetStream().WriteAsync(fault is LineFault.Cut or LineFault.Silent ? bytes.AsMemory(0, bytes.Length / 2) : bytes);
        // The game gives up first.
        if (fault == LineFault.Silent)
            await game.GetStream().CopyToAsync(Stream.Null);
    }

    private static async Task<string> ReadHead(NetworkStream stream)
    {
        var head = new StringBuilder();
        var one = new byte[1];
        while (!head.ToString().EndsWith("\r\n\r\n") && await stream.ReadAsync(one) > 0)
            head.Append((char)one[0]);
        return head.ToString();
    }
}
