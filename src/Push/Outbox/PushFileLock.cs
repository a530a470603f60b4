namespace Tamberly.Beaconry.ServerClient;

/// <summary>A file that one program at a time can hold open.</summary>
internal static class PushFileLock
{
    private const int Attempts = 400;

    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(25);

    /// <exception cref="IOException">Somebody else holds it.</exception>
    public static IDisposable Open(string path) => new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 1);

    /// <summary>Tries again and again, for ten seconds.</summary>
    /// <exception cref="IOException">Somebody else still holds it.</exception>
    public static async Task<IDisposable> WaitAsync(Func<IDisposable> open, CancellationToken cancellationToken = default)
    {
        for (var attempt = 1; ; attempt++)
        {
            cancellationToken.ThrowIfCancellationRequested();
            try
            {
                return open();
            }
            catch (IOException) when (attempt < Attempts)
            {
                await Task.Delay(Pause, cancellationToken).ConfigureAwait(false);
            }
        }
    }
}
