/*
 * Follows notifications from the provider's sink through the inbox to the client's listeners. Each
 * test starts a ClientWorld, sends events with Receive and checks two separate things: the answer
 * given to the provider, and what was heard once the main thread ran. Between the two an event is
 * stored but not yet told, and several tests act in just that gap. The deletion tests also check
 * what becomes of events and of the installation when the client is taken down.
 */
using Tamberly.Beaconry.Core;

namespace Fablet.PushTests.Client;

public class ClientEventTests
{
    private static void Await(ClientWorld world, PushTransportEventDisposition expected, Task<PushTransportEventDisposition> answer) =>
        Assert.Equal(expected, world.Main.Await(answer));

    [Fact]
    public void AnEventIsHeardOnceHoweverOftenItComes()
    {
        using var world = new ClientWorld().Start();
        // Both have the default event ID "e1", which makes them the same event. Each is accepted,
        // so the provider needn't send it again, but listeners hear of it once.
        var (first, second) = (world.Receive("a"), world.Receive("a"));
        Await(world, PushTransportEventDisposition.Accepted, first);
        Await(world, PushTransportEventDisposition.Accepted, second);
        world.Main.Run();
        Await(world, PushTransportEventDisposition.Accepted, world.Receive("a"));
        world.Main.Run();
        Assert.Equal(["received a"], world.Heard);
        // Being heard doesn't acknowledge an event; it stays pending until the app does so.
        Assert.Single(world.Client.GetPendingEvents());

        // Acknowledged before its turn, it is nobody's news any more.
        var answer = world.Receive("b", "e2");
        // This waits without running the main thread, so that the event is stored but not yet
        // raised when it is acknowledged.
        SpinWait.SpinUntil(() => answer.IsCompleted, 10_000);
        // The spaces around the ID are dropped, so it still matches "e2".
        Assert.True(world.Client.AcknowledgePendingEventAsync(" e2 ").IsCompletedSuccessfully);
        world.Main.Run();
        Assert.Equal(["received a"], world.Heard);
    }

    [Theory]
    [InlineData("none", PushBackendSyncState.Clean, null, true)]
    [InlineData("permanent", PushBackendSyncState.Failed, "code: notification event reporting was rejected permanently.", true)]
    [InlineData("no address", PushBackendSyncState.Failed, "event_report_configuration_failure: notification event reporting was rejected permanently.", true)]
    [InlineData("transient", PushBackendSyncState.Clean, null, false)]
    public void AReportThatFailsCostsNoEvent(string failure, PushBackendSyncState backend, string? error, bool isAccepted)
    {
        using var world = new ClientWorld(reports: true);
        // The address has to go before Start, which hands the profile to the client. Start still
        // succeeds because the scripted server needs no address.
        if (failure == "no address")
            world.Profile.BackendBaseUrl = null;
        world.Start();
        // The fault is read when a report is queued, so it can be set after the start. The
        // failure's code becomes the first part of LastError.
        if (failure is "permanent" or "transient")
            world.Sync.ReportFault = new PushSyncException(new PushSyncFailure(
                failure == "permanent" ? PushSyncFailureKind.Permanent : PushSyncFailureKind.Transient, "code", ""));
        var answer = world.Receive("a", deliveryId: "d1");
        // A transient failure makes the answer itself fail, and Await would throw it here. Waiting
        // for the end alone lets the test look at both outcomes.
        world.Main.Until(() => answer.IsCompleted);
        world.Main.Run();
        Assert.Equal(isAccepted, answer.IsCompletedSuccessfully);
        Assert.Equal((backend, error), (world.Client.Snapshot.BackendSync, world.Client.Snapshot.LastError));
        Assert.Equal(["received a"], world.Heard);
    }

    [Fact]
    public void OnlyADurableInboxIsGoodEnough()
    {
        // The plain in-memory inbox doesn't implement IDurablePushEventInbox, so the client stores
        // nothing and asks the provider to come back.
        using var world = new ClientWorld(isDurable: false).Start();
        Await(world, PushTransportEventDisposition.RetryLater, world.Receive("a"));
        Assert.Empty(world.Client.GetPendingEvents());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatComesDuringADeletionWaitsForItsEnd(bool fails)
    {
        using var world = new ClientWorld().Start();
        // This event is accepted before the deletion but not yet heard, so it shows what the
        // deletion does to waiting events.
        var held = world.Receive("held", "e0");
        SpinWait.SpinUntil(() => held.IsCompleted, 10_000);
        var hold = new TaskCompletionSource();
        // The gate is read as the deletion request comes in, so it has to be closed before the
        // deletion starts.
        world.Sync.Gate = hold.Task;
        var deletion = world.Client.DeleteInstallationAsync(new PushDeleteOptions());
        Await(world, PushTransportEventDisposition.RetryLater, world.Receive("later"));
        // A second deletion is refused while the first one runs; it doesn't join it.
        Assert.Throws<InvalidOperationException>(() => world.Main.Await(world.Client.DeleteInstallationAsync(new PushDeleteOptions())));
        Assert.Empty(world.Heard);
        // The script is asked only after the gate opens, so the answer can still be chosen while
        // the request is under way.
        if (fails)
            world.Sync.Answer = _ => throw new PushSyncException(new PushSyncFailure(PushSyncFailureKind.Permanent, "no", "Never"));
        var installation = world.Sync.Upserts[0].InstallationId;
        hold.SetResult();
        world.Main.Until(() => deletion.IsCompleted);
        world.Main.Run();
        if (fails)
        {
            // After a failed deletion the client is ready again: the held event is told at last
            // and new ones are accepted.
            Assert.Equal(["received held"], world.Heard);
            Assert.Equal((PushInitializationState.Ready, "no: Never"), (world.Client.Snapshot.Initialization, world.Client.Snapshot.LastError));
            Await(world, PushTransportEventDisposition.Accepted, world.Receive("later"));
            return;
        }
        Assert.True(deletion.IsCompletedSuccessfully);
        Assert.Empty(world.Heard);
        Assert.Empty(world.Client.GetPendingEvents());
        Assert.Equal(PushInitializationState.NotStarted, world.Client.Snapshot.Initialization);
        // The transport keeps its last sink after the client lets go of it, so a late event still
        // reaches the client and is discarded.
        Await(world, PushTransportEventDisposition.Discarded, world.Receive("later"));
        world.Start();
        // The deletion ended the old identity, so a new start registers under another installation
        // ID.
        Assert.NotEqual(installation, world.Sync.Upserts[^1].InstallationId);
    }

    [Theory]
    [InlineData("hangs", "Provider registration deletion exceeded its cleanup deadline.")]
    [InlineData("null", "The push transport returned no provider-deletion task.")]
    [InlineData("fails", "No.")]
    public void ADeletionThatTheServerHasTakenGoesOnLocally(string provider, string error)
    {
        using var world = new ClientWorld().Start();
        // Each case spoils only the provider's part, after the server has agreed to the deletion:
        // a task that never ends, no task at all, or a failed one.
        world.Transport.Deletion = () => provider switch
        {
            "hangs" => new TaskCompletionSource().Task,
            "null" => null,
            _ => Task.FromException(new IOException("No.")),
        };
        // The deadline is short because the hanging case has to wait it out in full.
        var options = new PushDeleteOptions { DeleteProviderRegistration = true, ProviderDeletionTimeout = TimeSpan.FromMilliseconds(10) };
        var fault = Assert.Throws<InvalidOperationException>(() => world.Main.Await(world.Client.DeleteInstallationAsync(options)));
        // The caller gets an InvalidOperationException, and the provider's own trouble is its
        // inner exception.
        Assert.Equal(error, fault.InnerException!.Message);
        Assert.Equal(PushInitializationState.NotStarted, world.Client.Snapshot.Initialization);
        // The order counts: the transport is stopped, the installation's events are retired, and
        // only then is the transport disposed, in spite of the failure.
        Assert.Equal("register stop retire dispose", string.Join(' ', world.Transport.Calls));
    }
}
