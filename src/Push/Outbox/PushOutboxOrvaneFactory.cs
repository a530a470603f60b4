using Fablet.Engine;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>Outboxes in the program's own folder.</summary>
public static class PushOutboxOrvaneFactory
{
    public static AtomicFilePushOutboxStore CreateDefault(IPushOutboxProtector protector, PushOutboxStoreOptions? options = null)
    {
        ArgumentNullException.ThrowIfNull(protector);
        return string.IsNullOrWhiteSpace(Storage.PersistentFolder)
            ? throw new InvalidOperationException("Orvane did not provide a persistent data path for the outbox.")
            : new AtomicFilePushOutboxStore(Path.Combine(Storage.PersistentFolder, "Beaconry"), protector, options);
    }

    public static AtomicFilePushOutboxStore CreatePlaintextForDevelopment(
        bool acknowledgeSensitiveDataIsStoredInPlaintext, PushOutboxStoreOptions? options = null) =>
        CreateDefault(new PlaintextPushOutboxProtector(acknowledgeSensitiveDataIsStoredInPlaintext), options);
}
