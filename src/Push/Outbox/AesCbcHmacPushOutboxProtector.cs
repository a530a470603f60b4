using System.Security.Cryptography;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// AES-256-CBC, then HMAC-SHA256 over version, vector and ciphertext. Every failure to open reads the same, so that nobody learns from it
/// which part was wrong.
/// </summary>
public sealed class AesCbcHmacPushOutboxProtector : IPushOutboxProtector, IDisposable
{
    public const byte FormatVersion = 1;
    public const int KeyBytes = 32;
    public const int IvBytes = 16;
    public const int MacBytes = 32;
    public const int MaximumPayloadBytes = 67_108_864;

    private const string IdPrefix = "beaconry-aes256cbc-hmacsha256-v1-";
    private const int BlockBytes = 16;
    private const int HeaderBytes = 1 + IvBytes;

    private readonly Lock gate = new();
    private byte[]? encryptionKey;
    private byte[]? authenticationKey;

    /// <summary>Copies the keys: the caller may wipe its own.</summary>
    public AesCbcHmacPushOutboxProtector(string keyId, byte[] encryptionKey, byte[] authenticationKey)
    {
        PushOutboxValidation.RequireSafeCode(keyId, nameof(keyId));
        if (keyId.Length > 64)
            throw new ArgumentOutOfRangeException(nameof(keyId), "The outbox protection key ID cannot exceed 64 characters.");
        RequireKey(encryptionKey, nameof(encryptionKey));
        RequireKey(authenticationKey, nameof(authenticationKey));
        if (CryptographicOperations.FixedTimeEquals(encryptionKey, authenticationKey))
            throw new ArgumentException("Encryption and authentication keys must be independent.", nameof(authenticationKey));
        ProtectorId = IdPrefix + keyId;
        this.encryptionKey = (byte[])encryptionKey.Clone();
        this.authenticationKey = (byte[])authenticationKey.Clone();
    }

    public string ProtectorId { get; }

    private static void RequireKey(byte[] key, string parameterName)
    {
        ArgumentNullException.ThrowIfNull(key, parameterName);
        if (key.Length != KeyBytes)
            throw new ArgumentException("Outbox protection keys must contain exactly 32 bytes.", parameterName);
    }

    public byte[] Protect(byte[] plaintext)
    {
        ArgumentNullException.ThrowIfNull(plaintext);
        if (plaintext.Length > MaximumPayloadBytes)
            throw new PushOutboxProtectionException("The outbox plaintext exceeds the protection limit.");
        Span<byte> encryption = stackalloc byte[KeyBytes];
        Span<byte> authentication = stackalloc byte[KeyBytes];
        CopyKeys(encryption, authentication);
        try
        {
            using var aes = Aes.Create();
            aes.SetKey(encryption);
            var sealedBytes = new byte[HeaderBytes + aes.GetCiphertextLengthCbc(plaintext.Length) + MacBytes];
            sealedBytes[0] = FormatVersion;
            var vector = sealedBytes.AsSpan(1, IvBytes);
            RandomNumberGenerator.Fill(vector);
            aes.EncryptCbc(plaintext, vector, sealedBytes.AsSpan(HeaderBytes));
            HMACSHA256.HashData(authentication, sealedBytes.AsSpan(..^MacBytes), sealedBytes.AsSpan(^MacBytes..));
            return sealedBytes;
        }
        catch (CryptographicException)
        {
            throw new PushOutboxProtectionException("The outbox payload could not be protected.");
        }
        finally
        {
            CryptographicOperations.ZeroMemory(encryption);
            CryptographicOperations.ZeroMemory(authentication);
        }
    }

    public byte[] Unprotect(byte[] protectedPayload)
    {
        ArgumentNullException.ThrowIfNull(protectedPayload);
        const int overhead = HeaderBytes + MacBytes;
        if (protectedPayload.Length is < overhead + BlockBytes or > overhead + MaximumPayloadBytes + BlockBytes)
            throw NotAuthentic();
        Span<byte> encryption = stackalloc byte[KeyBytes];
        Span<byte> authentication = stackalloc byte[KeyBytes];
        Span<byte> mac = stackalloc byte[MacBytes];
        CopyKeys(encryption, authentication);
        try
        {
            if (protectedPayload[0] != FormatVersion)
                throw NotAuthentic();
            HMACSHA256.HashData(authentication, protectedPayload.AsSpan(..^MacBytes), mac);
            if (!CryptographicOperations.FixedTimeEquals(mac, protectedPayload.AsSpan(^MacBytes..)))
                throw NotAuthentic();
            using var aes = Aes.Create();
            aes.SetKey(encryption);
            var plaintext = aes.DecryptCbc(protectedPayload.AsSpan(HeaderBytes..^MacBytes), protectedPayload.AsSpan(1, IvBytes));
            if (plaintext.Length <= MaximumPayloadBytes)
                return plaintext;
            CryptographicOperations.ZeroMemory(plaintext);
            throw NotAuthentic();
        }
        catch (CryptographicException)
        {
            throw NotAuthentic();
        }
        finally
        {
            CryptographicOperations.ZeroMemory(encryption);
            CryptographicOperations.ZeroMemory(authentication);
            CryptographicOperations.ZeroMemory(mac);
        }
    }

    private static PushOutboxProtectionException NotAuthentic() => new("The outbox payload failed authentication.");

    private void CopyKeys(Span<byte> encryption, Span<byte> authentication)
    {
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(encryptionKey is null || authenticationKey is null, this);
            encryptionKey.CopyTo(encryption);
            authenticationKey.CopyTo(authentication);
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            CryptographicOperations.ZeroMemory(encryptionKey);
            CryptographicOperations.ZeroMemory(authenticationKey);
            encryptionKey = authenticationKey = null;
        }
    }
}
