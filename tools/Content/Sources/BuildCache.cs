using System.Text;

namespace Fablet.Content;

/// <summary>Results of earlier builds by the hash of all that they were made from. What a build has not used is removed at its end.</summary>
internal sealed class BuildCache(string folder)
{
    private readonly System.Collections.Concurrent.ConcurrentDictionary<string, bool> used = new();

    public static string Key(params ReadOnlySpan<string> parts) =>
        DigestUtility.MD5(Encoding.UTF8.GetBytes(string.Join('\n', parts!)));

    public byte[] GetOrMake(string key, Func<byte[]> make)
    {
        if (Find(key) is { } known)
            return known;
        var made = make();
        Store(key, made);
        return made;
    }

    public byte[]? Find(string key)
    {
        var path = Path.Combine(folder, key);
        if (!File.Exists(path))
            return null;
        used[key] = true;
        return File.ReadAllBytes(path);
    }

    public void Store(string key, byte[] bytes)
    {
        used[key] = true;
        Directory.CreateDirectory(folder);
        // Another build may run beside this one: nobody must read half a file.
        var temporary = Path.Combine(folder, $"{key}.{Environment.ProcessId}.tmp");
        File.WriteAllBytes(temporary, bytes);
        File.Move(temporary, Path.Combine(folder, key), overwrite: true);
    }

    public void RemoveUnused()
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder))
            if (!used.ContainsKey(Path.GetFileName(file)) && DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > TimeSpan.FromHours(1))
                File.Delete(file);
    }
}
