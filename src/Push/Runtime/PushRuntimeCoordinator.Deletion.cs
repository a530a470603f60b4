using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Deletes the installation in two steps that both outlive the program: the enrollment is marked deleted, then the deletion is queued for the
/// server. Wherever the program ends, the next start goes on from there, and nothing else is sent any more.
/// </summary>
public sealed partial class PushRuntimeCoordinator
{
    private Task? deleteCleanup;

    /// <summary>Ends when nothing can undo the deletion. The server hears of it afterwards.</summary>
    public async Task PrepareDeletionAsync(CancellationToken cancellationToken = default)
    {
        lock (gate)
        {
            if (stopping)
                throw new InvalidOperationException("Push runtime is stopping; durable deletion must be retried.");
            deleting = true;
            _ = registration?.CancelAsync();
        }
        using (var linked = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, lifetime.Token))
            await TombstoneCoreAsync(linked.Token).ConfigureAwait(false);
        SetStatus("Tombstoned");
        lock (gate)
            if (deleteCleanup is null or { IsCompleted: true })
                deleteCleanup = Task.Run(FinishDeletionAsync);
        Wake();
    }

    private async Task TombstoneCoreAsync(CancellationToken token)
    {
        await producers.WaitAsync(token).ConfigureAwait(false);
        try
        {
            SetPhase(RuntimePhase.Deletion);
            await options.Enrollment.TombstoneAsync(token).ConfigureAwait(false);
        }
        finally
        {
            producers.Release();
        }
    }

    private async Task FinishDeletionAsync()
    {
        try
        {
            await lifecycle.WaitAsync(lifetime.Token).ConfigureAwait(false);
            try
            {
                await FinishDeletionCoreAsync(lifetime.Token).ConfigureAwait(false);
            }
            finally
            {
                SetPhase(RuntimePhase.Idle);
                lifecycle.Release();
            }
        }
        catch (OperationCanceledException)
        {
            // The next start goes on.
        }
        catch (Exception)
        {
            RetryLater("DeletionRetryPending");
        }
    }

    private async Task FinishDeletionCoreAsync(CancellationToken token)
    {
        await RefreshEnrollmentAsync(token).ConfigureAwait(false);
        if (!state!.IsDeleted)
            throw new InvalidOperationException("Deletion tombstone not committed.");
        await StopProviderAsync().ConfigureAwait(false);
        if (state.Identity is { } identity)
        {
            await EnsureBackendAsync(token).ConfigureAwait(false);
            var records = await backend!.Store.ListAsync(token).ConfigureAwait(false);
            SetPhase(RuntimePhase.Deletion);
            if (!records.Any(record => record.Operation.Kind == PushOutboxOperationKind.DeleteInstallation
                && record.Operation.InstallationId == identity.InstallationId))
                await backend.Sync.DeleteInstallationAsync(
                    new PushInstallationDeletionRequest(identity.InstallationId, options.Profile, DateTimeOffset.UtcNow), token)
                    .ConfigureAwait(false);
        }
        SetStatus("Tombstoned");
    }
}
