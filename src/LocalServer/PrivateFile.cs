namespace Fablet.LocalServer;

/// <summary>Balances, tokens and letters are nobody else's business: on systems with such rights, only the server's own user reads what is kept here.</summary>
public static class PrivateFile
{
    private const UnixFileMode Owner = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>What lies in a folder and in the folders there.</summary>
    private static readonly EnumerationOptions Content = new() { RecurseSubdirectories = true, MaxRecursionDepth = 1, AttributesToSkip = FileAttributes.ReparsePoint };

    /// <summary>Makes the folder. One that is there already is closed to others, and so is what it has.</summary>
    /// <param name="log">Hears if it stays open.</param>
    public static void MakeFolder(string folder, Action<string>? log = null)
    {
        if (OperatingSystem.IsWindows())
        {
            Directory.CreateDirectory(folder);
            return;
        }
        Directory.CreateDirectory(folder, Owner);
        foreach (var path in Directory.EnumerateFileSystemEntries(folder, "*", Content).Prepend(folder))
            try
            {
                if (File.GetUnixFileMode(path) is var mode && (mode & ~Owner) != 0)
                    File.SetUnixFileMode(path, mode & Owner);
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // In a closed folder nobody else reaches a file that keeps its rights.
            }
        // Some disks refuse the change, others only seem to take it.
        if ((File.GetUnixFileMode(folder) & ~Owner) != 0)
            log?.Invoke($"Other users of this machine may be able to read {folder}: it belongs to one of them, or its disk knows no rights.");
    }

    /// <summary>
    /// True for a folder like the machine's for temporary files: all write into it, and nobody removes what is another's. Never true on a disk
    /// without rights.
    /// </summary>
    public static bool IsForEverybody(string folder) =>
        !OperatingSystem.IsWindows() && File.GetUnixFileMode(folder).HasFlag(UnixFileMode.OtherWrite | UnixFileMode.StickyBit);

    public static FileStream Open(string path, FileMode mode, FileShare share = FileShare.Read)
    {
        var options = new FileStreamOptions { Mode = mode, Access = FileAccess.Write, Share = share };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new FileStream(path, options);
    }

    public static void Append(string path, string text)
    {
        using var writer = new StreamWriter(Open(path, FileMode.Append));
        writer.Write(text);
    }

    /// <summary>A key of this installation, made when it is first asked for.</summary>
    internal static byte[] ReadKey(string path, Func<byte[]> make)
    {
        if (File.Exists(path))
            return File.ReadAllBytes(path);
        var secret = make();
        using (var file = Open(path + ".new", FileMode.Create))
        {
            file.Write(secret);
            file.Flush(flushToDisk: true);
        }
        File.Move(path + ".new", path, overwrite: true);
        return secret;
    }
}
