using System.Globalization;

namespace Fablet.LocalServer;

/// <summary>What a server that runs alone has to tell, in a file for each day. Any thread.</summary>
internal sealed class ServerLog(string folder)
{
    private const int DaysKept = 14;

    private readonly Lock gate = new();

    /// <summary>Files of the last two weeks stay.</summary>
    public static ServerLog Open(string folder)
    {
        PrivateFile.MakeFolder(folder);
        foreach (var file in Directory.GetFiles(folder, "*.log"))
            if (File.GetLastWriteTimeUtc(file) < DateTime.UtcNow.AddDays(-DaysKept))
                File.Delete(file);
        return new(folder);
    }

    public void Write(string line)
    {
        var now = DateTime.UtcNow;
        lock (gate)
        {
            try
            {
                PrivateFile.Append(Path.Combine(folder, now.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture) + ".log"),
                    string.Create(CultureInfo.InvariantCulture, $"[{now:yyyy-MM-ddTHH:mm:ss.fffZ}] {line}\n"));
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // Calls are answered all the same.
                Console.Error.WriteLine($"The log can't be written: {fault.Message}");
            }
        }
    }
}
