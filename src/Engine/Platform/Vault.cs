using System.Security.Cryptography;

namespace Fablet.Engine;

/// <summary>
/// The keys of this installation: random, readable by the user of the machine only, and never in preferences or saves, so that they
/// outlive both. Any thread.
/// </summary>
public static class Vault
{
    private const int KeyBytes = 32;
    private const int NonceBytes = 12;
    private const int TagBytes = 16;

    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, byte[]> Keys = [];

    /// <summary>32 bytes, made when first asked for and the same ever after. I/O errors reach the caller.</summary>
    public static byte[] Key(string name)
    {
        var path = Path.Combine(Storage.PersistentFolder, "keys", name);
        lock (Gate)
            return Keys.TryGetValue(path, out var key) ? key : Keys[path] = ReadOrMake(path);
    }

    /// <param name="label">Has to be given again to unlock it.</param>
    /// <returns>Nonce, tag and the locked content.</returns>
    public static byte[] Lock(string keyName, ReadOnlySpan<byte> content, ReadOnlySpan<byte> label = default)
    {
        var locked = new byte[NonceBytes + TagBytes + content.Length];
        var nonce = locked.AsSpan(0, NonceBytes);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(Key(keyName), TagBytes);
        aes.Encrypt(nonce, content, locked.AsSpan(NonceBytes + TagBytes), locked.AsSpan(NonceBytes, TagBytes), label);
        return locked;
    }

    /// <exception cref="CryptographicException">It was changed, or locked with another key or label.</exception>
    public static byte[] Unlock(string keyName, ReadOnlySpan<byte> locked, ReadOnlySpan<byte> label = default)
    {
        if (locked.Length < NonceBytes + TagBytes)
            throw new CryptographicException("It is too short.");
        var content = new byte[locked.Length - NonceBytes - TagBytes];
        using var aes = new AesGcm(Key(keyName), TagBytes);
        aes.Decrypt(locked[..NonceBytes], locked[(NonceBytes + TagBytes)..], locked.Slice(NonceBytes, TagBytes), content, label);
        return content;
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
