using System.IO.Pipes;
using System.Security.Cryptography;
using System.Text;
using Fablet.Engine;

namespace Fablet.Desktop;

/// <summary>
/// One installation, one running game: two would overwrite each other's saves. A second start brings the first one's window to the front
/// and hands it the address that it was opened with.
/// </summary>
internal sealed class SingleGame : IDisposable
{
    private const int LongestAddress = 4096;

    // A game that is just ending needs two seconds at most.
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);
    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(100);

    private readonly FileStream claim;

    private SingleGame(FileStream claim) => this.claim = claim;

    /// <summary>Systems limit the length of such names, and folders can be deep.</summary>
    private static string Door => "fablet-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(Storage.PersistentFolder))), 0, 8);

    /// <summary>Null when the game runs already and has been told. I/O errors reach the caller: the folder can't be written to.</summary>
    public static SingleGame? Begin(string address)
    {
        Directory.CreateDirectory(Storage.PersistentFolder);
        var file = Path.Combine(Storage.PersistentFolder, "running");
        for (var end = DateTime.UtcNow + Patience;; Thread.Sleep(Pause))
            try
            {
                return new SingleGame(new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
            }
            catch (IOException) when (File.Exists(file))
            {
                if (Tell(address))
                    return null;
                if (DateTime.UtcNow > end)
                    throw;
            }
    }

    public void Dispose() => claim.Dispose();

    private static bool Tell(string address)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", Door, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(Pause);
            pipe.Write(Encoding.UTF8.GetBytes(address));
            return true;
        }
        catch (Exception fault) when (fault is IOException or TimeoutException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>To second starts, as long as the program runs.</summary>
    public static async Task Listen()
    {
        try
        {
            while (true)
            {
                await using var pipe = new NamedPipeServerStream(
                    Door, PipeDirection.In, 1, PipeTransmissionMode.Byte, PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
                await pipe.WaitForConnectionAsync().ConfigureAwait(false);
                if (await ReadAddress(pipe).ConfigureAwait(false) is not { } address)
                    continue;
                MainThread.Post(() =>
                {
                    WindowHost.BringToFront();
                    if (address.Length > 0)
                        AppLink.Open(address);
                });
            }
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[SingleGame] A second start can't be heard any more: {fault.Message}");
        }
    }

    /// <summary>Null from a start that ended or got stuck in the middle; the next one is heard all the same.</summary>
    private static async Task<string?> ReadAddress(NamedPipeServerStream pipe)
    {
        var text = new byte[LongestAddress];
        using var patience = new CancellationTokenSource(Patience);
        try
        {
            var length = await pipe.ReadAtLeastAsync(text, text.Length, throwOnEndOfStream: false, patience.Token).ConfigureAwait(false);
            return Encoding.UTF8.GetString(text, 0, length);
        }
        catch (Exception fault) when (fault is IOException or OperationCanceledException)
        {
            return null;
        }
    }
}
