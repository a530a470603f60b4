/*
 * Gives a PushClient its installation store and its sync, each bound to the generation and the
 * installation id it was made with. Writes and sequence numbers pass RequireLive, which throws
 * once StopProviderAsync has raised the generation. Writes also take the producers semaphore, as
 * ProduceAsync does, so the backend isn't stopped beneath them. Waits for completions don't take
 * it, since a long wait would hold up the writers; they are kept for StopBackendAsync instead.
 */
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// What the client of one provider start sees of the runtime. A client that is left over from an earlier one reaches nothing any more, and
/// none can change who this installation is.
/// </summary>
public sealed partial class PushRuntimeCoordinator
{
    /// <summary>
    /// A view made in generation 3 fails as soon as a stop has made it 4, and also when push is
    /// switched off, consent is missing or a deletion has begun. The client sees a cancellation.
    /// </summary>
    private void RequireLive(int forGeneration, string installationId)
    {
        if (!IsLive(forGeneration, installationId))
            throw new OperationCanceledException();
    }

    private sealed class ScopedInstallationStore(PushRuntimeCoordinator owner, int generation, string id) : IPushInstallationStore
    {
        public Task<string> GetOrCreateInstallationIdAsync(CancellationToken cancellationToken)
        {
            cancellationToken.ThrowIfCancellationRequested();
            owner.RequireLive(generation, id);
            // Nothing is created here: the id was settled by the enrollment before the client was
            // made.
            return Task.FromResult(id);
        }

        public Task<string> RotateInstallationIdAsync(CancellationToken cancellationToken) =>
            throw new InvalidOperationException("Runtime identity rotation requires a new explicit lifecycle.");

        public async Task<long> NextClientSequenceAsync(CancellationToken cancellationToken)
        {
            owner.RequireLive(generation, id);
            // DisableAsync draws from the same enrollment, so both share one sequence.
            return await owner.options.Enrollment.NextClientSequenceAsync(cancellationToken).ConfigureAwait(false);
        }

        public Task ClearAsync(CancellationToken cancellationToken) =>
            throw new InvalidOperationException("Use PrepareDeletionAsync for permanent deletion.");
    }

    private sealed class ScopedSync(PushRuntimeCoordinator owner, int generation, string id, CancellationToken providerToken)
        : IPushEndpointSync, IPushEndpointSyncCompletionSource, IPushEventOutbox
    {
        public Task<PushSyncSubmission> UpsertAsync(PushEndpointSyncRequest request, CancellationToken cancellationToken) => WriteAsync(
            sync => request.InstallationId == id
                ? sync.UpsertAsync(request, cancellationToken)
                : throw new InvalidOperationException("Installation scope changed."),
            cancellationToken);

        public Task<PushSyncSubmission> DeactivateAsync(PushEndpointDeactivationRequest request, CancellationToken cancellationToken) =>
            WriteAsync(sync => sync.DeactivateAsync(request, cancellationToken), cancellationToken);

        public Task<PushSyncSubmission> DeleteInstallationAsync(PushInstallationDeletionRequest request, CancellationToken cancellationToken) =>
            throw new InvalidOperationException("Use PrepareDeletionAsync, not Core identity deletion.");

        public Task EnqueueAsync(PushEventReportRequest value, CancellationToken cancellationToken) =>
            WriteAsync(sync => PushTasks.AsBoolean(sync.EnqueueAsync(value, cancellationToken)), cancellationToken);

        private async Task<T> WriteAsync<T>(Func<PushServerEndpointSync, Task<T>> write, CancellationToken cancellationToken)
        {
            await owner.producers.WaitAsync(cancellationToken).ConfigureAwait(false);
            try
            {
                // Checked after the wait for the semaphore, as the provider can have stopped
                // meanwhile. It also guards the backend below: LeaveRefusedInstallationAsync
                // raises the generation before it sets that to null.
                owner.RequireLive(generation, id);
                return await write(owner.backend!.Sync).ConfigureAwait(false);
            }
            finally
            {
                owner.producers.Release();
            }
        }

        public Task<PushSyncOperationResult> WaitForCompletionAsync(string operationId, CancellationToken cancellationToken)
        {
            // Check and registration share one hold of the monitor: a wait is either refused or in
            // the list before StopBackendAsync copies it.
            lock (owner.gate)
            {
                if (providerToken.IsCancellationRequested || owner.stopping)
                    throw new OperationCanceledException();
                // Started without a token, so that the task does run and WaitCoreAsync itself
                // answers to the cancellation.
                var wait = Task.Run(() => WaitCoreAsync(operationId, cancellationToken), CancellationToken.None);
                owner.KeepCompletionRead(wait);
                return wait;
            }
        }

        private async Task<PushSyncOperationResult> WaitCoreAsync(string operationId, CancellationToken cancellationToken)
        {
            // Either the caller or the stop of the provider ends the wait.
            using var linked = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, providerToken);
            return await owner.backend!.Sync.WaitForCompletionAsync(operationId, linked.Token).ConfigureAwait(false);
        }
    }
}
