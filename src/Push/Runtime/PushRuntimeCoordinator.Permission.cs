/*
 * Asks the user for the permission without holding lifecycle while the user decides.
 * RequestPermissionAsync takes the permit, enters lifecycle briefly to note the identity and
 * generation, leaves it for the question, and enters it again to stop the provider and wake the
 * runtime. RequestPermissionCoreAsync puts the question and counts it as pending. If deletion or
 * stopping is noticed at one of the checks on the way, the answer is the unavailable snapshot.
 */
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

public sealed partial class PushRuntimeCoordinator
{
    /// <summary>
    /// Guarded by gate. Counts only questions handed to the service, not callers still waiting for
    /// the permit.
    /// </summary>
    private int pendingPermissionRequests;

    public bool IsPermissionRequestPending
    {
        get
        {
            lock (gate)
                return pendingPermissionRequests != 0;
        }
    }

    /// <summary>
    /// Asks the user, one question at a time. A caller who gives up leaves the question standing. After the answer the provider starts anew,
    /// since it tells the server of it.
    /// </summary>
    public async Task<PushAuthorizationSnapshot> RequestPermissionAsync(
        PushAuthorizationOptions options, CancellationToken cancellationToken = default)
    {
        cancellationToken.ThrowIfCancellationRequested();
        if (this.options.Permissions is not { } service)
            return PushAuthorizationSnapshot.Unavailable;
        using var linked = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, lifetime.Token);
        var token = linked.Token;
        await permissionRequests.WaitAsync(token).ConfigureAwait(false);
        // Tells who gives the permit back: the finally below until the hand-over, for instance
        // when InLifecycleAsync returns false, and RequestPermissionCoreAsync after it. Releasing
        // in both would add a permit that nobody took.
        var ownsPermit = true;
        try
        {
            PushInstallationIdentity? identity = null;
            // Noted before the question and compared after it, since lifecycle is free in between
            // and the installation may have changed.
            var forGeneration = 0;
            if (!await InLifecycleAsync(
                () =>
                {
                    (identity, forGeneration) = (state!.Identity, generation);
                    SetPhase(RuntimePhase.PermissionRequest);
                    return Task.CompletedTask;
                },
                token).ConfigureAwait(false))
                return PushAuthorizationSnapshot.Unavailable;

            var request = RequestPermissionCoreAsync(service, options, token);
            // The request releases the permit when the service is done with it.
            ownsPermit = false;
            var answer = await request.WithCancellation(token).ConfigureAwait(false);
            // WithCancellation returns a finished task's result without looking at the token, so a
            // cancellation that came together with the answer is caught here.
            token.ThrowIfCancellationRequested();

            return await InLifecycleAsync(
                async () =>
                {
                    // The provider that was running when the question began is no longer the
                    // current one, so it isn't stopped; the caller still gets the answer, because
                    // InLifecycleAsync returns true.
                    if (generation != forGeneration || !SameIdentityScope(identity, state!.Identity))
                        return;
                    await StopProviderAsync().ConfigureAwait(false);
                    // Deletion sets its flag without waiting for lifecycle, so it may have begun
                    // while the provider was stopping.
                    if (deleting || stopping)
                        return;
                    lock (gate)
                        nextAttempt = default;
                    Wake();
                },
                token).ConfigureAwait(false)
                ? answer
                : PushAuthorizationSnapshot.Unavailable;
        }
        finally
        {
            if (ownsPermit)
                permissionRequests.Release();
        }
    }

    /// <summary>With the enrollment as it is now.</summary>
    /// <returns>False: the installation is going or gone, and nothing was done.</returns>
    private async Task<bool> InLifecycleAsync(Func<Task> work, CancellationToken token)
    {
        await lifecycle.WaitAsync(token).ConfigureAwait(false);
        try
        {
            if (deleting || stopping)
                return false;
            await RefreshEnrollmentAsync(token).ConfigureAwait(false);
            token.ThrowIfCancellationRequested();
            // The flags are checked again because the refresh awaits, and a deletion can start or
            // be read from the enrollment in that time.
            if (state!.IsDeleted || deleting || stopping)
                return false;
            await work().ConfigureAwait(false);
            return true;
        }
        finally
        {
            // Set before the release, or it could overwrite the phase of the next holder of
            // lifecycle.
            SetPhase(RuntimePhase.Idle);
            lifecycle.Release();
        }
    }

    private async Task<PushAuthorizationSnapshot> RequestPermissionCoreAsync(
        IPushRuntimePermissionService service, PushAuthorizationOptions options, CancellationToken token)
    {
        var isDispatched = false;
        try
        {
            return await main.InvokeAsync(
                () =>
                {
                    // PrepareDeletionAsync sets deleting under the same lock, so either it is seen
                    // here and nothing is asked, or the question is counted first.
                    lock (gate)
                    {
                        token.ThrowIfCancellationRequested();
                        if (deleting || stopping)
                            return Task.FromResult(PushAuthorizationSnapshot.Unavailable);
                        // Raised before the service is called, so that the finally lowers it again
                        // even if RequestAsync throws at once. If the work never ran, isDispatched
                        // stays false and the count is left alone.
                        pendingPermissionRequests++;
                        isDispatched = true;
                        return service.RequestAsync(options, token);
                    }
                },
                token).ConfigureAwait(false);
        }
        finally
        {
            if (isDispatched)
                lock (gate)
                    pendingPermissionRequests--;
            permissionRequests.Release();
        }
    }

    /// <summary>
    /// Two missing identities are the same scope; a missing one and one with its ids set are not,
    /// as when the installation is enrolled during the question.
    /// </summary>
    private static bool SameIdentityScope(PushInstallationIdentity? first, PushInstallationIdentity? second) =>
        first?.ProjectId == second?.ProjectId && first?.AppId == second?.AppId && first?.InstallationId == second?.InstallationId;
}
