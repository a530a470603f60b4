/*
 * Runs the push runtime against a push server on this machine and checks what the player is shown
 * and what the server has on record. RuntimeWorld supplies the host, the main thread and a
 * messaging service that the test speaks for. A test says what it wants with Want, hands in
 * messages with Deliver, and waits with Until while the main thread is kept working. Nothing moves
 * on unless that thread is driven, so waiting goes through world.Main. The last tests look at idle
 * cost and at deletion.
 */
using System.Net;
using Fablet.LocalServer.Push;
using Fablet.PushTests.Server;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Runtime;

/// <summary>
/// Starting a runtime sets the process-wide MessagingService.Current, so these tests run one after
/// another and beside no other collection. The tests of the preference stores join the same
/// collection.
/// </summary>
[Collection(nameof(RuntimeTests))]
[CollectionDefinition(nameof(RuntimeTests), DisableParallelization = true)]
public class RuntimeTests
{
    private static T Read<T>(RuntimeWorld world, Func<PushRecords, T> look) => world.Host.Server.Read(look);

    /// <summary>
    /// Demands exactly one installation, so a second one made by mistake fails whichever test looks
    /// here.
    /// </summary>
    private static PushInstallation Installation(RuntimeWorld world) => Read(world, records => Assert.Single(records.Installations));

    /// <summary>Of the outbox, with the time of their last change.</summary>
    private static string Files(RuntimeWorld world) => string.Join('\n', new DirectoryInfo(world.Host.OutboxFolder).GetFiles("*", SearchOption.AllDirectories)
        .Select(file => $"{file.Name} {file.LastWriteTimeUtc.Ticks}").Order());

    /// <summary>
    /// Sorted, because reports may reach the server in any order: an opened and a received "d2"
    /// read "d2:opened d2:received".
    /// </summary>
    private static string Events(RuntimeWorld world) => Read(
        world, records => string.Join(' ', records.Events.Select(one => $"{one.DeliveryId}:{one.Kind}").Order(StringComparer.Ordinal)));

    [Fact]
    public async Task AMessageReachesTheGameWheneverItComes()
    {
        await using var world = RuntimeWorld.Start();
        // Without a call of Want the runtime doesn't know the player's wishes and goes no further.
        world.Until("WaitingForPreferences");
        world.Want(enabled: true);
        world.Until("Ready");
        world.Main.Until(() => Read(world, records => records.Installations[0] is { IsActive: true, RegistrationId: "token1" }));
        Assert.Equal(("1", true), (Installation(world).Metadata["loginId"], Installation(world).Subscriptions["marketing"]));
        // The same delivery comes twice at once and again after it was presented, yet it may be
        // shown a single time.
        world.Deliver("hello", "d1");
        world.Deliver("hello", "d1");
        world.Main.Until(() => world.Presented.Count == 1);
        world.Deliver("hello", "d1");

        world.Runtime.SetForeground(false);
        // Going to the background wakes nobody: it is noticed at the next occasion.
        world.Want(enabled: true);
        world.Until("Background");
        world.Deliver("away", "d2");
        // Receiving and opening are two events of one delivery, so both are presented although the
        // delivery id is the same.
        world.Deliver("away", "d2", opened: true);
        world.Runtime.SetForeground(true);
        world.Main.Until(() => world.Presented.Count == 3);
        Assert.NotEqual(PushBackendSyncState.Failed, world.Runtime.Snapshot!.BackendSync);

        world.Main.Await(world.Runtime.StopAsync());
        Assert.Equal(("Stopped", "Stopped"), (world.Runtime.Status, world.Runtime.DiagnosticPhase));
        // MemoryMessaging keeps a message for which nobody listens and hands it over when the next
        // runtime subscribes.
        world.Deliver("closed", "d3");
        world.StartRuntime();
        world.Want(enabled: true);
        world.Main.Until(() => world.Presented.Count == 4);
        // The full list proves the order, too, and that none of the repeated deliveries was shown
        // after all.
        Assert.Equal(["Received hello", "Received away", "Opened away", "Received closed"], world.Presented);
        world.Main.Until(() => Events(world) == "d1:received d2:opened d2:received d3:received");
        Assert.Single(Read(world, records => records.Installations));
    }

    /// <summary>The new server refuses whoever enrolled with the one before.</summary>
    [Fact]
    public async Task PushFindsItsWayToAnotherServerAtTheSameAddress()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        world.Until("Ready");
        world.Main.Await(world.Runtime.StopAsync());
        world.Main.Await(world.Host.StopServer());
        // Without its file the server starts with no knowledge of the installation, while the
        // game's side keeps its enrollment and outbox.
        File.Delete(world.Host.ServerFile);
        world.Main.Await(Task.Run(world.Host.RestartServer));
        world.StartRuntime();
        world.Want(enabled: true);
        // The pattern matches a list of exactly one active installation, so a leftover beside it
        // would keep the test waiting.
        world.Main.Until(() => Read(world, records => records.Installations is [{ IsActive: true }]) && world.Runtime is { Status: "Ready", MetadataSyncState: "Succeeded" });
        world.Deliver("hello", "d1");
        world.Main.Until(() => Events(world) == "d1:received");
    }

    /// <summary>A proxy would take this machine's address for its own machine's.</summary>
    [Fact]
    public async Task NoProxyStandsBetweenTheGameAndThisMachine()
    {
        var usual = HttpClient.DefaultProxy;
        // Nothing useful answers at this proxy, so enrolling succeeds only if the client goes
        // round it. The setting holds for the whole process and must be put back.
        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:1");
        try
        {
            await using var host = await PushHost.Start();
            await host.Enrollment.EnsureEnrolledAsync();
        }
        finally
        {
            HttpClient.DefaultProxy = usual;
        }
    }

    /// <summary>Half an emoji, as a server leaves it that cuts titles to a length.</summary>
    [Fact]
    public async Task AMessageThatCannotBeKeptHoldsUpNoOther()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        world.Until("Ready");
        // The verbatim string leaves the escape for the JSON reader, which makes half a surrogate
        // pair of it. That has no valid UTF-8 form.
        world.Deliver(@"cut \ud83d", "d1");
        world.Deliver("next", "d2");
        world.Main.Until(() => world.Presented.Count > 0);
        Assert.Equal(["Received next"], world.Presented);
    }

    [Fact]
    public async Task SettingsAndTokensReachTheServer()
    {
        await using var world = RuntimeWorld.Start();
        // Set before the first wish, so that the runtime stops at the provider and no installation
        // reaches the server.
        world.IsReady = false;
        world.Want(enabled: true);
        world.Until("WaitingForProviderReadiness");
        Assert.Empty(Read(world, records => records.Installations));
        world.IsReady = true;
        world.Until("Ready");
        world.Messaging.Renew("token2");
        world.Main.Until(() => Installation(world).RegistrationId == "token2");
        world.Want(enabled: true, login: "2");
        world.Main.Until(() => Installation(world).Metadata["loginId"] == "2" && world.Runtime.MetadataSyncState == "Succeeded");
        world.Want(enabled: false);
        world.Until("DisabledByLocalPreference");
        // Switching messages off keeps the installation on the server and only marks it inactive,
        // so it can be switched on again below.
        world.Main.Until(() => !Installation(world).IsActive);
        world.Want(enabled: true);
        world.Main.Until(() => Installation(world).IsActive);
    }

    [Fact]
    public async Task AFailingServerIsAskedLessAndLess()
    {
        await using var world = RuntimeWorld.Start();
        var retries = 0;
        // Counts how often the status turns to RetryPending, not the attempts themselves. The
        // handler belongs to this runtime object and wouldn't follow a new start.
        world.Runtime.StatusChanged += status => retries += status == "RetryPending" ? 1 : 0;
        // Stopped before the first wish, so that the first contact with the server already fails.
        world.Main.Await(world.Host.StopServer());
        world.Want(enabled: true);
        world.Until("RetryPending");
        world.Main.Await(Task.Run(world.Host.RestartServer));
        world.Until("Ready");
        Assert.Equal(1, retries);
    }

    [Fact]
    public async Task ALoginThatCannotBeToldIsTriedAgainThoughNoMessagesAreWanted()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        world.Until("Ready");
        // A lone half of a surrogate pair can't be sent as text, so the metadata fail on this side
        // while the status follows the wish for no messages.
        world.Want(enabled: false, login: "\ud83d");
        world.Until("DisabledByLocalPreference");
        Assert.Equal("Failed", world.Runtime.MetadataSyncState);
        // The first attempts come within the usual interval.
        world.Main.For(500);
        // Such an attempt leaves no trace on the server, but it reads the vault, so a growing
        // count of reads shows that the runtime tries again.
        var attempts = world.Host.Vault.Reads;
        world.Main.Until(() => world.Host.Vault.Reads > attempts);
    }

    /// <summary>With nothing left to do it neither looks nor writes.</summary>
    [Fact]
    public async Task AnIdleRuntimeSleeps()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        // All three must be settled, otherwise work still under way would be counted as the cost
        // of idling.
        world.Main.Until(() => world.Runtime is { Status: "Ready", MetadataSyncState: "Succeeded", Snapshot.BackendSync: PushBackendSyncState.Clean });
        world.Main.For(300);
        var (reads, files) = (world.Host.Vault.Reads, Files(world));
        // That is 15 poll intervals of 100 ms. A runtime that read the vault at each of them would
        // be far above the one read allowed.
        world.Main.For(1500);
        // A busy machine may bring the last change late.
        Assert.InRange(world.Host.Vault.Reads - reads, 0, 1);
        Assert.Equal(files, Files(world));
    }

    /// <summary>Measured against the same process without the runtime. The push server has ended before, since its work would count, too.</summary>
    [Fact(Explicit = true)]
    public async Task AnIdleMinuteCostsLessThanFiveMillisecondsAndWritesNothing()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        world.Main.Until(() => world.Runtime is { Status: "Ready", MetadataSyncState: "Succeeded", Snapshot.BackendSync: PushBackendSyncState.Clean });
        world.Main.Await(Task.Run(world.Host.StopServer));
        // Until the machinery around it has come to rest.
        world.Main.For(40_000);
        var files = Files(world);
        var with = CostOfAMinute();
        Assert.Equal(files, Files(world));
        Assert.Equal("Ready", world.Runtime.Status);
        world.Main.Await(world.Runtime.StopAsync());
        world.Main.For(10_000);
        var without = CostOfAMinute();
        TestContext.Current.SendDiagnosticMessage($"With it {with.TotalMilliseconds} ms, without {without.TotalMilliseconds} ms");
        // Other work in the process can tip the difference either way: 12 ms with and 9 ms without
        // give 3, which passes, and so would -3.
        Assert.InRange((with - without).TotalMilliseconds, -5, 5);

        // Takes the processor time of the whole process over 60 seconds. Driving the main thread
        // costs something in both measurements and so cancels out in the difference.
        TimeSpan CostOfAMinute()
        {
            var before = Environment.CpuUsage.TotalTime;
            world.Main.For(60_000);
            return Environment.CpuUsage.TotalTime - before;
        }
    }

    [Fact]
    public async Task ADeletedInstallationStaysDeleted()
    {
        await using var world = RuntimeWorld.Start();
        world.Want(enabled: true);
        world.Until("Ready");
        world.Main.Await(world.Runtime.PrepareDeletionAsync());
        Assert.Equal("Tombstoned", world.Runtime.Status);
        // The runtime calls itself Tombstoned before the server need have heard of it, so the
        // server's record is waited for separately.
        world.Main.Until(() => Installation(world).IsDeleted);
        world.Main.Await(world.Runtime.StopAsync());
        await Assert.ThrowsAsync<InvalidOperationException>(() => world.Runtime.PrepareDeletionAsync());
        world.StartRuntime();
        // A new wish for messages must not bring the installation back: the fresh runtime finds
        // the deletion in what is stored.
        world.Want(enabled: true);
        world.Until("Tombstoned");
        Assert.Null(world.Runtime.Snapshot);
        var id = Installation(world).Id;
        // Opens the same folder with the same protector as the runtime did, to see that the
        // deletion is still recorded there exactly once.
        var store = new AtomicFilePushOutboxStore(
            Path.Combine(world.Host.OutboxFolder, id), world.Main.Await(world.Host.EnrollmentStore.GetOutboxProtectorAsync()));
        Assert.Single(
            world.Main.Await(store.ListAsync()), record => record.Operation.Kind == PushOutboxOperationKind.DeleteInstallation);
    }
}
