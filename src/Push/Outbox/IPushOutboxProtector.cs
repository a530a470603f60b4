namespace Tamberly.Beaconry.ServerClient;

/// <summary>Seals the journal before it is written. Any thread.</summary>
public interface IPushOutboxProtector
{
    /// <summary>Written into what it seals: nothing else may try to open that.</summary>
    string ProtectorId { get; }

    byte[] Protect(byte[] plaintext);

    /// <exception cref="PushOutboxProtectionException">The payload isn't what this protector sealed.</exception>
    byte[] Unprotect(byte[] protectedPayload);
}

/// <summary>The journal may be sound, but it can't be sealed or opened with these keys.</summary>
public sealed class PushOutboxProtectionException(string safeMessage) : Exception(safeMessage);

/// <summary>The journal's bytes are damaged.</summary>
public sealed class PushOutboxCorruptionException(string safeMessage, Exception? innerException = null)
    : Exception(safeMessage, innerException);
