namespace Tamberly.Beaconry.Core;

public sealed partial class PushClient
{
    public async Task<PushAuthorizationSnapshot> RequestPresentationPermissionAsync(CancellationToken cancellationToken = default)
    {
        var current = RequireReadyTransport();
        var scope = CaptureDesiredStateMutationScope();
        if (!current.Capabilities.HasFlag(PushTransportCapabilities.PresentationAuthorization))
            return Show(PushAuthorizationSnapshot.Unavailable);
        var answer = await current.RequestPresentationAuthorizationAsync(PushAuthorizationOptions.AlertSoundAndBadge, cancellationToken)
            .ConfigureAwait(false) ?? PushAuthorizationSnapshot.Unavailable;
        if (!CanPersistAuthorization(answer))
            return Show(answer);

        WorkVersion? version;
        try
        {
            version = await PersistDesiredStateMutationAsync(
                scope, state => IsNewer(answer, state) ? WithPresentationAuthorization(state, answer) : state, cancellationToken)
                .ConfigureAwait(false);
        }
        finally
        {
            Show(answer);
        }
        if (version is { } changed)
            await SyncCurrentEndpointAsync(changed, cancellationToken).ConfigureAwait(false);
        return answer;

        PushAuthorizationSnapshot Show(PushAuthorizationSnapshot authorization)
        {
            ChangeIf(() => IsDesiredStateMutationScopeCurrentLocked(scope), () => presentationAuthorization = authorization.State);
            return authorization;
        }
    }

    /// <summary>Only what a device really said is worth telling the server.</summary>
    private static bool CanPersistAuthorization(PushAuthorizationSnapshot authorization) =>
        authorization.State != PushPresentationAuthorizationState.Unavailable && authorization.ObservedAt != default;

    private static bool IsNewer(PushAuthorizationSnapshot authorization, PushClientDesiredState current) =>
        !current.PresentationAuthorizationSpecified || current.PresentationAuthorizationObservedAt < authorization.ObservedAt;

    private static PushClientDesiredState WithPresentationAuthorization(
        PushClientDesiredState current, PushAuthorizationSnapshot authorization) => new(
        checked(current.Revision + 1), current.TagsSpecified, current.Tags, current.SubscriptionsSpecified, current.Subscriptions, true,
        authorization.State, authorization.GrantedFeatures, authorization.ObservedAt);

    /// <summary>While the client starts. The next run takes it to the server.</summary>
    private async Task MergeObservedAuthorizationAsync(PushAuthorizationSnapshot authorization, CancellationToken cancellationToken)
    {
        if (!CanPersistAuthorization(authorization))
            return;
        await desiredStateGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            string owner;
            long lifecycle;
            PushClientDesiredState current;
            lock (gate)
                (owner, lifecycle, current) = (installationId!, lifecycleVersion, desiredState);
            if (!IsNewer(authorization, current))
                return;
            var next = WithPresentationAuthorization(current, authorization);
            await desiredStateStore.SaveAsync(owner, next, cancellationToken).ConfigureAwait(false);
            ChangeIf(
                () => !deleteInProgress && lifecycleVersion == lifecycle && installationId == owner,
                () => ApplyChangeLocked(next));
        }
        finally
        {
            desiredStateGate.Release();
        }
    }
}
