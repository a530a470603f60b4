using System.Collections.Concurrent;
using System.IO.Hashing;
using System.Text;

namespace Fablet.Content;

/// <summary>Results of earlier builds by the hash of all that they were made from. Several builds may use one folder at the same time.</summary>
internal class BuildCache(string folder)
{
    private const int HashLength = 16;

    private readonly ConcurrentDictionary<string, Lock> turns = new();

    protected string Folder => folder;

    public static string Key(params ReadOnlySpan<string> parts) =>
        DigestUtility.MD5(Encoding.UTF8.GetBytes(string.Join('\n', parts!)));

    public byte[] GetOrMake(string key, Func<byte[]> make)
    {
        // The same drawing can lie in several places: it is made once, the others wait for it.
        lock (turns.GetOrAdd(key, static _ => new Lock()))
        {
            if (Find(key) is { } known)
                return known;
            var made = make();
            Store(key, made);
            return made;
        }
    }

    /// <summary>Null also for what a crash has damaged or another build is just removing.</summary>
    public byte[]? Find(string key)
    {
        var path = Path.Combine(folder, key);
        try
        {
            if (!File.Exists(path))
                return null;
            var stored = File.ReadAllBytes(path);
            if (stored.Length < HashLength || !XxHash128.Hash(stored.AsSpan(HashLength)).AsSpan().SequenceEqual(stored.AsSpan(0, HashLength)))
                return null;
            OnUsed(path);
            return stored[HashLength..];
        }
        catch (IOException)
        {
            return null;
        }
    }

    public void Store(string key, byte[] bytes)
    {
        Directory.CreateDirectory(folder);
        // Nobody must read half a file, and equal things may be made at the same time.
        var temporary = Path.Combine(folder, $"{key}.{Guid.NewGuid():N}.tmp");
        using (var file = File.Create(temporary))
        {
            file.Write(XxHash128.Hash(bytes));
            file.Write(bytes);
        }
        var path = Path.Combine(folder, key);
        File.Move(temporary, path, overwrite: true);
        OnUsed(path);
    }

    protected virtual void OnUsed(string path) { }
}

/// <summary>What only this folder's builds can use, such as which files were right. What a build has not used is removed at its end.</summary>
internal sealed class CheckCache(string folder) : BuildCache(folder)
{
    private readonly ConcurrentDictionary<string, bool> used = new();

    public void RemoveUnused()
    {
        if (!Directory.Exists(Folder))
            return;
        foreach (var file in Directory.EnumerateFiles(Folder))
            if (!used.ContainsKey(file) && DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > TimeSpan.FromHours(1))
                File.Delete(file);
    }

    protected override void OnUsed(string path) => used[path] = true;
}

/// <summary>Pictures and recordings, which take long to make and are the same for all checkouts of a user.</summary>
internal sealed class PieceCache(string folder, long maxBytes = PieceCache.MaxBytes) : BuildCache(folder)
{
    private const long MaxBytes = 2L << 30;
    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(30), Day = TimeSpan.FromDays(1);

    /// <summary>In the user's cache folder, or where FABLET_CACHE says.</summary>
    public static string SharedFolder { get; } =
        Environment.GetEnvironmentVariable("FABLET_CACHE") is { Length: > 0 } chosen ? chosen : Path.Combine(UsersCaches(), "fablet", "content");

    private static string UsersCaches()
    {
        if (Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } caches)
            return caches;
        if (OperatingSystem.IsWindows())
            return Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData);
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        return Path.Combine(home, OperatingSystem.IsMacOS() ? "Library/Caches" : ".cache");
    }

    /// <summary>Removes what nobody has used for long, then the oldest until the rest is small enough. Looks once a day.</summary>
    public void RemoveOld()
    {
        if (!Directory.Exists(Folder))
            return;
        var marker = Path.Combine(Folder, ".cleaned");
        if (DateTime.UtcNow - File.GetLastWriteTimeUtc(marker) < Day)
            return;
        File.WriteAllText(marker, "");
        var size = 0L;
        foreach (var file in new DirectoryInfo(Folder).EnumerateFiles().Where(file => file.FullName != marker).OrderByDescending(static file => file.LastWriteTimeUtc))
        {
            size += file.Length;
            if (size > maxBytes || DateTime.UtcNow - file.LastWriteTimeUtc > MaxAge)
                file.Delete();
        }
    }

    /// <summary>The time of the file tells when it was last of use.</summary>
    protected override void OnUsed(string path)
    {
        if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > Day)
            File.SetLastWriteTimeUtc(path, DateTime.UtcNow);
    }
}
