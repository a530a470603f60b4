/*
 * Hands the journal's bytes on unchanged, as a fresh array in both directions, once the
 * constructor's caller has confirmed that sensitive data will lie readable on the disk.
 */
namespace Tamberly.Beaconry.ServerClient;

/// <summary>Seals nothing. For looking into journals during development.</summary>
public sealed class PlaintextPushOutboxProtector : IPushOutboxProtector
{
    /// <summary>
    /// Goes into the envelope: with another value here, the codec refuses journals written under
    /// this one.
    /// </summary>
    public const string Id = "beaconry-plaintext-v1";

    public PlaintextPushOutboxProtector(bool acknowledgeSensitiveDataIsStoredInPlaintext)
    {
        if (!acknowledgeSensitiveDataIsStoredInPlaintext)
            throw new InvalidOperationException("Plaintext outbox storage requires an explicit sensitive-data acknowledgement.");
    }

    public string ProtectorId => Id;

    public byte[] Protect(byte[] plaintext)
    {
        ArgumentNullException.ThrowIfNull(plaintext);
        return (byte[])plaintext.Clone();
    }

    public byte[] Unprotect(byte[] protectedPayload)
    {
        ArgumentNullException.ThrowIfNull(protectedPayload);
        return (byte[])protectedPayload.Clone();
    }
}
