namespace Fablet.Content;

/// <summary>Builds of one folder take turns, also those of different programs.</summary>
internal static class BuildTurn
{
    /// <returns>Held until it is disposed.</returns>
    public static IDisposable Wait(string folder)
    {
        Directory.CreateDirectory(folder);
        while (true)
            try
            {
                return new FileStream(Path.Combine(folder, ".building"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 1, FileOptions.DeleteOnClose);
            }
            catch (IOException)
            {
                Thread.Sleep(100);
            }
    }
}
