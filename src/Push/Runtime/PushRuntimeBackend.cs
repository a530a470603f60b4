namespace Tamberly.Beaconry.ServerClient;

/// <summary>What serves one installation: its outbox, the protector that seals it, and the synchroniser that empties it.</summary>
public sealed class PushRuntimeBackend(PushServerEndpointSync sync, IPushOutboxStore store, IPushOutboxProtector protector) : IDisposable
{
    private readonly Lock gate = new();
    private Task? stop;

    public PushServerEndpointSync Sync { get; } = sync ?? throw new ArgumentNullException(nameof(sync));

    public IPushOutboxStore Store { get; } = store ?? throw new ArgumentNullException(nameof(store));

    public IPushOutboxProtector Protector { get; } = protector ?? throw new ArgumentNullException(nameof(protector));

    /// <summary>Once: every call gets the same task.</summary>
    public Task StopAsync()
    {
        lock (gate)
            return stop ??= StopCoreAsync();
    }

    private async Task StopCoreAsync()
    {
        await Sync.StopAsync().ConfigureAwait(false);
        (Store as IDisposable)?.Dispose();
        (Protector as IDisposable)?.Dispose();
    }

    /// <summary>Doesn't wait for the end.</summary>
    public void Dispose() => StopAsync().Observe();
}
