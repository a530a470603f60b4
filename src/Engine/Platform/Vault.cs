using System.Security.Cryptography;

namespace Fablet.Engine;

/// <summary>
/// The keys of this installation: random, readable by the user of the machine only, and never in preferences or saves, so that they
/// outlive both. Any thread.
/// </summary>
public static class Vault
{
    private const int KeyBytes = 32;

    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, byte[]> Keys = [];

    /// <summary>32 bytes, made when first asked for and the same ever after. I/O errors reach the caller.</summary>
    public static byte[] Key(string name)
    {
        var path = Path.Combine(Storage.PersistentFolder, "keys", name);
        lock (Gate)
            return Keys.TryGetValue(path, out var key) ? key : Keys[path] = ReadOrMake(path);
    }

    private static byte[] ReadOrMake(string path)
    {
        if (File.Exists(path))
        {
            if (File.ReadAllBytes(path) is { Length: KeyBytes } known)
                return known;
            Log.Error($"[Vault] The key {path} is damaged and was moved aside. What it locked stays locked.");
            SafeFile.MoveAside(path);
        }
        var made = RandomNumberGenerator.GetBytes(KeyBytes);
        SafeFile.Replace(path, made, isPrivate: true);
        return made;
    }
}
