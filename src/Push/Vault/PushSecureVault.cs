using System.Security.Cryptography;
using System.Text;
using Fablet.Engine;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>Called on the main thread only.</summary>
internal interface IPushSecureVaultService
{
    IPushSecureVaultOperation? BeginRead(string keyAliasPrefix, string directoryName, string scope);

    IPushSecureVaultOperation? BeginCompareExchange(
        string keyAliasPrefix, string directoryName, string scope, bool hasExpected, string expectedValue, string replacementValue);
}

internal interface IPushSecureVaultOperation
{
    /// <summary>0: still at work. 1: done. Anything else: failed.</summary>
    int Status();

    string? Value();

    bool Exchanged();

    void Release();
}

/// <summary>
/// The vault of a desktop: a file that only its user can read, sealed with a key of this installation that lies elsewhere. A damaged one is
/// moved aside and counts as empty: the installation then enrolls anew.
/// </summary>
internal sealed class PushSecureVault : IPushSecureVaultService
{
    private const int NonceBytes = 12;
    private const int TagBytes = 16;

    public IPushSecureVaultOperation BeginRead(string keyAliasPrefix, string directoryName, string scope) =>
        new Operation(async () => (await Locked(new Place(keyAliasPrefix, directoryName, scope), Read).ConfigureAwait(false), false));

    public IPushSecureVaultOperation BeginCompareExchange(
        string keyAliasPrefix, string directoryName, string scope, bool hasExpected, string expectedValue, string replacementValue) =>
        new Operation(async () =>
        {
            var exchanged = await Locked(new Place(keyAliasPrefix, directoryName, scope), place =>
            {
                if (Read(place) != (hasExpected ? expectedValue : null))
                    return false;
                Write(place, replacementValue);
                return true;
            }).ConfigureAwait(false);
            return (null, exchanged);
        });

    /// <summary>Where a text lies and what it is sealed with.</summary>
    private sealed class Place(string keyAliasPrefix, string directoryName, string scope)
    {
        private readonly string name = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(keyAliasPrefix + "\n" + scope)))[..32];

        public string Folder { get; } = Path.Combine(Storage.PersistentFolder, directoryName);

        public string File => Path.Combine(Folder, name + ".vault");

        public string Lock => Path.Combine(Folder, name + ".lock");

        public byte[] Key => Vault.Key("push-" + name);
    }

    private static async Task<T> Locked<T>(Place place, Func<Place, T> work)
    {
        Directory.CreateDirectory(place.Folder);
        using (await PushFileLock.WaitAsync(() => PushFileLock.Open(place.Lock)).ConfigureAwait(false))
            return work(place);
    }

    private static string? Read(Place place)
    {
        if (!File.Exists(place.File))
            return null;
        var content = File.ReadAllBytes(place.File);
        if (Open(content, place.Key) is { } value)
            return value;
        Log.Error("[PushSecureVault] The push vault is damaged and was moved aside.");
        if (SafeFile.MoveAside(place.File) is null)
            throw new IOException("The damaged vault could not be moved aside.");
        return null;
    }

    /// <summary>Null: these aren't the bytes that were sealed with that key.</summary>
    internal static string? Open(byte[] content, byte[] key)
    {
        if (content.Length < NonceBytes + TagBytes)
            return null;
        var plain = new byte[content.Length - NonceBytes - TagBytes];
        try
        {
            using var aes = new AesGcm(key, TagBytes);
            aes.Decrypt(content.AsSpan(..NonceBytes), content.AsSpan(NonceBytes..^TagBytes), content.AsSpan(^TagBytes..), plain);
            return PushHttpValidation.StrictUtf8.GetString(plain);
        }
        catch (CryptographicException)
        {
            return null;
        }
        finally
        {
            CryptographicOperations.ZeroMemory(plain);
        }
    }

    internal static byte[] Seal(string value, byte[] key)
    {
        var plain = PushHttpValidation.StrictUtf8.GetBytes(value);
        var content = new byte[NonceBytes + plain.Length + TagBytes];
        RandomNumberGenerator.Fill(content.AsSpan(..NonceBytes));
        using var aes = new AesGcm(key, TagBytes);
        aes.Encrypt(content.AsSpan(..NonceBytes), plain, content.AsSpan(NonceBytes..^TagBytes), content.AsSpan(^TagBytes..));
        CryptographicOperations.ZeroMemory(plain);
        return content;
    }

    private static void Write(Place place, string value)
    {
        SafeFile.Replace(place.File, Seal(value, place.Key), isPrivate: true);
        PushFileDurability.FlushHierarchy(place.Folder, Storage.PersistentFolder);
    }

    private sealed class Operation(Func<Task<(string? Value, bool Exchanged)>> work) : IPushSecureVaultOperation
    {
        private readonly Task<(string? Value, bool Exchanged)> task = Task.Run(work);

        public int Status()
        {
            if (!task.IsCompleted)
                return 0;
            if (task.Exception is not { } fault)
                return 1;
            Log.Warning($"[PushSecureVault] {fault.InnerException!.GetType().Name}");
            return -1;
        }

        public string? Value() => task.Result.Value;

        public bool Exchanged() => task.Result.Exchanged;

        public void Release() => task.Observe();
    }
}
