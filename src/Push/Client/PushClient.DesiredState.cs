/*
 * Changes the tags and subscriptions wished for this installation, stores them and sends them to
 * the server. The public methods check their arguments and give ChangeDesiredStateAsync a function
 * that makes the next state from the current one. That method notes the installation and its
 * lifecycle, stores the result under desiredStateGate, makes it current and then synchronises with
 * the version it got. Saving comes before taking over, so a failed save leaves the state in memory
 * as it was. A change overtaken by a deletion ends without a sync.
 */
namespace Tamberly.Beaconry.Core;

public sealed partial class PushClient
{
    /// <summary>For which installation a change was asked.</summary>
    private readonly record struct DesiredStateMutationScope(string InstallationId, long LifecycleVersion);

    /// <summary>
    /// An empty dictionary is still a change: it raises the revision and marks the tags as
    /// specified.
    /// </summary>
    public async Task SetTagsAsync(IReadOnlyDictionary<string, string> tags, CancellationToken cancellationToken = default)
    {
        ArgumentNullException.ThrowIfNull(tags);
        // Copied before the first await, so the caller may change its dictionary afterwards. Keys
        // compare ordinally, which makes "News" and "news" two tags.
        var requested = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (key, value) in tags)
            requested[RequireTagKey(key, nameof(tags))] = value;
        await ChangeDesiredStateAsync(
            current =>
            {
                // Merging happens when the change has its turn, on the state of that moment, so
                // parallel calls don't undo each other. With a=1, b=2 stored, setting b=3 gives
                // a=1, b=3.
                var merged = new Dictionary<string, string>(current.Tags, StringComparer.Ordinal);
                foreach (var (key, value) in requested)
                    merged[key] = value;
                return Next(current, tags: merged);
            },
            cancellationToken).ConfigureAwait(false);
    }

    public async Task DeleteTagsAsync(IReadOnlyCollection<string> keys, CancellationToken cancellationToken = default)
    {
        ArgumentNullException.ThrowIfNull(keys);
        // ToList makes the key checks run now; a bad key throws before anything is stored.
        var requested = keys.Select(key => RequireTagKey(key, nameof(keys))).ToList();
        await ChangeDesiredStateAsync(
            current =>
            {
                // A key that isn't there is passed over, yet the revision still rises.
                var left = new Dictionary<string, string>(current.Tags, StringComparer.Ordinal);
                foreach (var key in requested)
                    left.Remove(key);
                return Next(current, tags: left);
            },
            cancellationToken).ConfigureAwait(false);
    }

    /// <summary>
    /// The key comes back untrimmed, so " a" and "a" are different tags.
    /// </summary>
    private static string RequireTagKey(string key, string parameterName) =>
        string.IsNullOrWhiteSpace(key) ? throw new ArgumentException("Tag keys cannot be empty.", parameterName) : key;

    public async Task SetSubscriptionAsync(string subscriptionId, bool optIn, CancellationToken cancellationToken = default)
    {
        if (string.IsNullOrWhiteSpace(subscriptionId))
            throw new ArgumentException("Subscription ID cannot be empty.", nameof(subscriptionId));
        // The id is trimmed, unlike a tag key: " news " changes the entry "news". Other
        // subscriptions are copied unchanged.
        await ChangeDesiredStateAsync(
            current => Next(current, subscriptions: new Dictionary<string, PushSubscriptionState>(current.Subscriptions, StringComparer.Ordinal)
            {
                [subscriptionId.Trim()] = optIn ? PushSubscriptionState.OptedIn : PushSubscriptionState.OptedOut,
            }),
            cancellationToken).ConfigureAwait(false);
    }

    /// <summary>Takes over tags and subscriptions, whichever are specified. What the user allows is observed, not wished for.</summary>
    public async Task ApplyDesiredStateAsync(PushClientDesiredState desiredState, CancellationToken cancellationToken = default)
    {
        ArgumentNullException.ThrowIfNull(desiredState);
        // Specified tags replace the whole set instead of being merged. The revision of the given
        // state isn't used; ours rises by one. With neither part specified the same object comes
        // back, and nothing is saved.
        await ChangeDesiredStateAsync(
            current => desiredState.TagsSpecified || desiredState.SubscriptionsSpecified
                ? Next(
                    current, desiredState.TagsSpecified ? desiredState.Tags : null,
                    desiredState.SubscriptionsSpecified ? desiredState.Subscriptions : null)
                : current,
            cancellationToken).ConfigureAwait(false);
    }

    /// <summary>The next revision. What is null stays as it was.</summary>
    private static PushClientDesiredState Next(
        PushClientDesiredState current, IReadOnlyDictionary<string, string>? tags = null,
        IReadOnlyDictionary<string, PushSubscriptionState>? subscriptions = null) => new(
        checked(current.Revision + 1), current.TagsSpecified || tags is not null, tags ?? current.Tags,
        current.SubscriptionsSpecified || subscriptions is not null, subscriptions ?? current.Subscriptions,
        current.PresentationAuthorizationSpecified, current.PresentationAuthorizationState, current.PresentationAuthorizationFeatures,
        current.PresentationAuthorizationObservedAt);

    /// <summary>
    /// The sync starts after desiredStateGate is free again, so a slow server doesn't hold up the
    /// storing of other changes.
    /// </summary>
    private async Task ChangeDesiredStateAsync(Func<PushClientDesiredState, PushClientDesiredState> mutation, CancellationToken cancellationToken)
    {
        var scope = CaptureDesiredStateMutationScope();
        if (await PersistDesiredStateMutationAsync(scope, mutation, cancellationToken).ConfigureAwait(false) is { } version)
            await SyncCurrentEndpointAsync(version, cancellationToken).ConfigureAwait(false);
    }

    /// <summary>
    /// Throws if the client isn't initialised or a deletion is running, so the caller hears of it
    /// before any waiting.
    /// </summary>
    private DesiredStateMutationScope CaptureDesiredStateMutationScope()
    {
        lock (gate)
        {
            RequireInitializedLocked();
            return deleteInProgress
                ? throw new InvalidOperationException("The installation is being deleted.")
                : new DesiredStateMutationScope(installationId!, lifecycleVersion);
        }
    }

    /// <summary>
    /// The id alone isn't enough: after a failed deletion it is the same, but a scope from
    /// lifecycle 4 must not match lifecycle 5. The lock must be held.
    /// </summary>
    private bool IsDesiredStateMutationScopeCurrentLocked(DesiredStateMutationScope scope) =>
        !deleteInProgress && initialization == PushInitializationState.Ready
        && scope == new DesiredStateMutationScope(installationId!, lifecycleVersion);

    /// <summary>Stores the change, then makes it ours. One at a time, so that none is lost.</summary>
    /// <param name="mutation">Answers the same object for no change.</param>
    /// <returns>For which version to synchronise; null when nothing changed.</returns>
    private async Task<WorkVersion?> PersistDesiredStateMutationAsync(
        DesiredStateMutationScope scope, Func<PushClientDesiredState, PushClientDesiredState> mutation, CancellationToken cancellationToken)
    {
        // A deletion holds this gate too. A change that waited behind one finds its scope outdated
        // and returns null.
        await desiredStateGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            PushClientDesiredState current;
            lock (gate)
            {
                if (!IsDesiredStateMutationScopeCurrentLocked(scope))
                    return null;
                current = desiredState;
            }
            var next = mutation(current);
            if (ReferenceEquals(next, current))
                return null;
            try
            {
                await desiredStateStore.SaveAsync(scope.InstallationId, next, cancellationToken).ConfigureAwait(false);
            }
            catch (Exception exception) when (exception is not OperationCanceledException)
            {
                // A cancelled save doesn't come here and leaves the state untouched. Other
                // failures are shown in the state, provided that the installation is still the
                // same, and are thrown on.
                ChangeIf(
                    () => !deleteInProgress && scope == new DesiredStateMutationScope(installationId!, lifecycleVersion),
                    () => (backendSync, lastError) = (PushBackendSyncState.Failed, "Desired push state could not be persisted."));
                throw;
            }
            WorkVersion? version = null;
            // The lock was free during the save, so the scope is checked again. If it no longer
            // holds, version stays null and no sync follows.
            ChangeIf(() => IsDesiredStateMutationScopeCurrentLocked(scope), () => version = ApplyChangeLocked(next));
            return version;
        }
        finally
        {
            desiredStateGate.Release();
        }
    }

    /// <summary>
    /// Runs under the lock, so that the new state, the Dirty mark and the new version appear
    /// together and older sync work can be told apart.
    /// </summary>
    private WorkVersion ApplyChangeLocked(PushClientDesiredState next)
    {
        desiredState = next;
        backendSync = PushBackendSyncState.Dirty;
        return BeginSyncIntentLocked();
    }
}
