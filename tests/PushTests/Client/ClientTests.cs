/*
 * Checks the state that the push client reports after a start, a sync, a change of wishes or a
 * permission request. The tests drive a ClientWorld: they script the transport, server or store,
 * call the client, let its main thread run and compare Snapshot with what the server was sent.
 * Operations carry a growing client sequence and desired states a revision, and several tests rely
 * on these numbers to tell a newer wish from an older one.
 */
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Client;

public class ClientTests
{
    [Theory]
    [InlineData("", PushInitializationState.Ready, null, "")]
    [InlineData("required", PushInitializationState.Failed, "Build profile requires push but does not select an active provider.", "")]
    [InlineData("foreign", PushInitializationState.Failed, "Push factory ID 'fcm' created transport ID 'other'.", "stop dispose")]
    [InlineData("unavailable", PushInitializationState.Unsupported, "no_service", "stop dispose")]
    [InlineData("broken", PushInitializationState.Failed, "It broke.", "stop dispose")]
    [InlineData("cancelled", PushInitializationState.Failed, "Initialization was canceled.", "stop dispose")]
    [InlineData("no consent", PushInitializationState.Ready, null, "")]
    [InlineData("well", PushInitializationState.Ready, null, "register")]
    public void AStartEndsInAStateThatTellsWhy(string how, PushInitializationState state, string? error, string calls)
    {
        using var world = new ClientWorld();
        // Without an active provider, PushRequired decides: the client is simply ready if push is
        // optional, and fails if it is required. No transport is called in either case.
        if (how is "" or "required")
            (world.Profile.ActiveProviderId, world.Profile.PushRequired) = (null, how == "required");
        // Only the transport's ID changes. The factory's stays 'fcm', so the provider is found and
        // the mismatch shows after the transport is created.
        world.Transport.Id = how == "foreign" ? new PushProviderId("other") : ClientWorld.Provider;
        // The fault's spaces are trimmed before the reason becomes LastError.
        world.Transport.InitializeFault = how switch
        {
            "unavailable" => new PushTransportUnavailableException(" no_service "),
            "broken" => new IOException("It broke."),
            "cancelled" => new OperationCanceledException(),
            _ => null,
        };
        // Lack of consent is no error: the client becomes ready but doesn't ask the provider to
        // register.
        if (how == "no consent")
            world.Profile.RegistrationConsentPolicy = PushRegistrationConsentPolicy.RequireExplicitConsent;
        var start = world.Client.InitializeAsync(new PushInitOptions(world.Profile));
        // A second call during the start gets the same task and doesn't start the client twice.
        Assert.Same(start, world.Client.InitializeAsync(new PushInitOptions(world.Profile)));
        world.Main.Until(() => start.IsCompleted);
        // Only Failed makes the task fail. A device without the service ends as Unsupported, and
        // its start counts as completed.
        Assert.Equal(state == PushInitializationState.Failed, !start.IsCompletedSuccessfully);
        Assert.Equal((state, error), (world.Client.Snapshot.Initialization, world.Client.Snapshot.LastError));
        // A transport that was created but didn't get through the start has to be stopped and then
        // disposed; a good one is only told to register.
        Assert.Equal(calls, string.Join(' ', world.Transport.Calls));
    }

    [Theory]
    [InlineData("committed", PushBackendSyncState.Clean, PushEndpointActivationState.Active, null)]
    [InlineData("local", PushBackendSyncState.Dirty, PushEndpointActivationState.Unknown, null)]
    [InlineData("queued", PushBackendSyncState.RetryPending, PushEndpointActivationState.Unknown, null)]
    [InlineData("transient", PushBackendSyncState.RetryPending, PushEndpointActivationState.Active, "code: Why")]
    [InlineData("permanent", PushBackendSyncState.Failed, PushEndpointActivationState.Active, "code: Why")]
    [InlineData("broken", PushBackendSyncState.RetryPending, PushEndpointActivationState.Active, "Endpoint synchronization failed.")]
    [InlineData("cancelled", PushBackendSyncState.Dirty, PushEndpointActivationState.Active, "Endpoint synchronization was canceled.")]
    [InlineData("mismatch", PushBackendSyncState.Failed, PushEndpointActivationState.Active, "sync_contract_mismatch: The endpoint synchronizer returned a result for a different operation.")]
    public void TheServersAnswerBecomesTheState(string answer, PushBackendSyncState backend, PushEndpointActivationState endpoint, string? error)
    {
        // The start commits a first upsert, so the endpoint is already Active. Where the sync
        // throws or its result is rejected, that earlier state stands; a local or queued answer
        // makes it Unknown.
        using var world = new ClientWorld().Start();
        // The script gets the result that fits the request and can wrap it, replace it or throw.
        // The mismatch row answers with sequence 99, where the second upsert has 2.
        world.Sync.Answer = result => answer switch
        {
            "local" => PushSyncSubmission.LocalOnly(result),
            "queued" => PushSyncSubmission.DurablyQueued(result),
            "transient" => throw new PushSyncException(new PushSyncFailure(PushSyncFailureKind.Transient, "code", "Why")),
            "permanent" => throw new PushSyncException(new PushSyncFailure(PushSyncFailureKind.Permanent, "code", "Why")),
            "broken" => throw new IOException(),
            "cancelled" => throw new OperationCanceledException(),
            "mismatch" => PushSyncSubmission.Committed(new PushSyncOperationResult("op", result.Kind, result.InstallationId, 99)),
            _ => PushSyncSubmission.Committed(result),
        };
        var run = world.Client.SyncAsync();
        world.Main.Until(() => run.IsCompleted);
        var state = world.Client.Snapshot;
        Assert.Equal((backend, endpoint, error), (state.BackendSync, state.EndpointActivation, state.LastError));
        // An answer that leaves an error in the snapshot also fails the task of the caller.
        Assert.Equal(error is null, run.IsCompletedSuccessfully);
    }

    [Fact]
    public void OnlyTheNewestWishCounts()
    {
        // The start sends the upsert with sequence 1, so the wishes below begin at 2.
        using var world = new ClientWorld().Start();
        var hold = new TaskCompletionSource();
        // The closed gate keeps the first request under way while the other two are made.
        world.Sync.Gate = hold.Task;
        world.Sync.Answer = PushSyncSubmission.DurablyQueued;
        // The first is on its way to the server, the second waits for it, the third makes that one needless.
        Task[] runs = [world.Client.SyncAsync(), world.Client.SyncAsync(), world.Client.SyncAsync()];
        hold.SetResult();
        // The wish that was passed over completes as well, without an error for its caller.
        world.Main.Await(Task.WhenAll(runs));
        // Four wishes, three requests: 1 from the start, 2 held at the gate, and 3 for the last
        // wish. The one between is never sent and uses up no number.
        Assert.Equal([1, 2, 3], world.Sync.Upserts.Select(request => request.ClientSequence));
        Assert.Equal(PushBackendSyncState.RetryPending, world.Client.Snapshot.BackendSync);

        // The end of the last operation arrives after a newer wish, whose state stands.
        var late = world.Sync.Completion;
        // The next operation needs a completion of its own; with the old one, both would end at
        // the same time.
        world.Sync.Completion = new TaskCompletionSource<PushSyncOperationResult>();
        world.Main.Await(world.Client.SyncAsync());
        // This ends sequence 3 when 4 is already the newest, so it must not turn the state to
        // Clean.
        late.SetResult(new PushSyncOperationResult("op", PushSyncOperationKind.UpsertEndpoint, world.Sync.Upserts[0].InstallationId, 3));
        world.Main.Run();
        Assert.Equal(PushBackendSyncState.RetryPending, world.Client.Snapshot.BackendSync);
        // The end of sequence 4, the newest, does count and settles both states.
        world.Sync.Completion.SetResult(
            new PushSyncOperationResult("op", PushSyncOperationKind.UpsertEndpoint, world.Sync.Upserts[0].InstallationId, 4));
        world.Main.Until(() => world.Client.Snapshot is { BackendSync: PushBackendSyncState.Clean, EndpointActivation: PushEndpointActivationState.Active });
    }

    [Fact]
    public void ChangesOfTheSameMomentAllArrive()
    {
        using var world = new ClientWorld().Start();
        // Nothing may have been saved yet, in which case counting starts from 0.
        var revision = world.States.Saved.LastOrDefault()?.Revision ?? 0;
        // The changes come from different threads. Each builds on the state before it, so if two
        // started from the same state, one of them would be lost.
        world.Main.Await(Task.WhenAll(
            Task.Run(() => world.Client.SetTagsAsync(new Dictionary<string, string> { ["a"] = "1" })),
            Task.Run(() => world.Client.SetTagsAsync(new Dictionary<string, string> { ["b"] = "2" })),
            Task.Run(() => world.Client.SetSubscriptionAsync(" news ", true))));
        // Changes can overtake each other and some requests may be skipped, so the highest
        // sequence is the one that must hold everything.
        var last = world.Sync.Upserts.MaxBy(request => request.ClientSequence)!;
        Assert.Equal("a=1 b=2", string.Join(' ', last.Tags.OrderBy(tag => tag.Key).Select(tag => $"{tag.Key}={tag.Value}")));
        // Three changes raise the revision by three, one each, and " news " is stored without its
        // spaces.
        Assert.Equal((revision + 3, PushSubscriptionState.OptedIn), (last.DesiredStateRevision, last.Subscriptions["news"]));
        // Tag names are compared with their case: "B" matches nothing, so "b" stays.
        world.Main.Await(world.Client.DeleteTagsAsync(["a", "B"]));
        Assert.Equal("b", Assert.Single(world.Sync.Upserts[^1].Tags).Key);

        // What could not be stored isn't wanted.
        world.States.SaveFault = new IOException();
        // The store's own exception reaches the caller, while the snapshot has a fixed text.
        Assert.Throws<IOException>(() => world.Main.Await(world.Client.DeleteTagsAsync(["b"])));
        Assert.Equal(
            (PushBackendSyncState.Failed, "Desired push state could not be persisted."),
            (world.Client.Snapshot.BackendSync, world.Client.Snapshot.LastError));
        // Saving still fails here, yet the sync goes through and sends "b": the failed deletion
        // has left the wanted state as it was.
        world.Main.Await(world.Client.SyncAsync());
        Assert.Equal("b", Assert.Single(world.Sync.Upserts[^1].Tags).Key);
    }

    [Fact]
    public void TheNewestPermissionIsTold()
    {
        using var world = new ClientWorld().Start();
        var now = DateTimeOffset.UtcNow;
        Ask(PushPresentationAuthorizationState.Denied, now);
        Assert.Equal(PushPresentationAuthorizationState.Denied, world.Sync.Upserts[^1].PresentationAuthorizationState);
        var told = world.Sync.Upserts.Count;
        // An observation older than the last one told is not sent, and neither is Unavailable,
        // though it is newer than that.
        Ask(PushPresentationAuthorizationState.Authorized, now.AddMinutes(-1));
        Ask(PushPresentationAuthorizationState.Unavailable, now);
        Assert.Equal(told, world.Sync.Upserts.Count);

        void Ask(PushPresentationAuthorizationState state, DateTimeOffset at)
        {
            world.Transport.Permission = new PushAuthorizationSnapshot(state, default, at);
            Assert.Equal(state, world.Main.Await(world.Client.RequestPresentationPermissionAsync()).State);
            // The snapshot follows the latest answer even where the server isn't told, so the two
            // can differ.
            Assert.Equal(state, world.Client.Snapshot.PresentationAuthorization);
        }
    }

    [Fact]
    public void ADeviceWithoutATokenSendsNothing()
    {
        using var world = new ClientWorld().Start(hasToken: false);
        // A sync without a token ends without an error and without a request.
        world.Main.Await(world.Client.SyncAsync());
        world.Transport.Register(null, "no_network");
        // The state is read before the main thread runs again, so the change has to be taken over
        // during the call to Register.
        Assert.Equal(
            (PushTransportRegistrationState.Invalid, "no_network"), (world.Client.Snapshot.TransportRegistration, world.Client.Snapshot.LastError));
        // Work still waiting for the main thread gets its turn first, so that a late request would
        // be noticed.
        world.Main.Run();
        Assert.Empty(world.Sync.Upserts);
    }
}
