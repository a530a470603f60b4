/*
 * Tests the file-backed outbox store: what it keeps when the disk fails, what it refuses to queue,
 * and who may work on an operation at what time. An operation is enqueued, claimed by a worker for
 * the length of a lease, and then acknowledged, retried or failed step by step. Operations of one
 * installation go in order, so the first open one holds back those behind it, while other
 * installations go on. Time is passed in by the tests, so leases run out without waiting.
 */
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Outbox;

public class OutboxStoreTests
{
    private static readonly DateTimeOffset Now = Sample.Now;
    private static readonly TimeSpan Lease = TimeSpan.FromSeconds(30);

    /// <summary>Every call of a busy hour fails once in some way; what was answered must be there, and nothing else but the one open call.</summary>
    [Theory]
    [InlineData("PowerCut")]
    [InlineData("Full")]
    [InlineData("FlippedBit")]
    public async Task NoFaultOfTheDiskLosesWhatWasAnswered(string faultName)
    {
        using var protector = Sample.Protector();
        for (var seed = 0; seed < 400; seed++)
        {
            var random = new Random(seed);
            // Seeds 0 and 1 fail the first call and seeds 398 and 399 the 200th, so each position
            // is tried with two courses of chance. The fault arrives as a name because a public
            // method cannot take the internal enum as a parameter.
            var disk = new FailingDisk(random) { Fault = Enum.Parse<DiskFault>(faultName), CallsUntilFault = 1 + seed / 2 };
            var root = $"/outbox/{faultName}{seed}";
            var store = new AtomicFilePushOutboxStore(root, protector, null, disk);
            // Holds the last state that the store has confirmed for each operation. An id also in
            // refused had a call that failed, so its state may be the old or the new one.
            var answered = new Dictionary<string, PushOutboxOperationState>();
            var open = "";
            var refused = new HashSet<string>();
            try
            {
                for (var i = 0; i < 12; i++)
                {
                    // Set before the call, so that the handlers below know which operation was
                    // under way.
                    open = $"o{i}";
                    try
                    {
                        await store.EnqueueAsync(Sample.Operation(open));
                        answered[open] = PushOutboxOperationState.Pending;
                        // Rounds 0, 3, 6 and 9 go on to claim and acknowledge; the others let the
                        // queue grow.
                        if (i % 3 != 0)
                            continue;
                        var claimed = await store.TryClaimDispatchableAsync(Now, Lease, "w");
                        // The clock stands still at Now, so a claim left over from a failed round
                        // does not run out and can still block the one installation.
                        if (claimed is null)
                            continue;
                        // The claim gives the first open operation, which may be older than the
                        // one just queued, and from here on a failure concerns that one.
                        open = claimed.Operation.OperationId;
                        await store.AcknowledgeStepAsync(open, "step1", "w", Now);
                        answered[open] = PushOutboxOperationState.Succeeded;
                    }
                    catch (IOException) when (disk.HasFailed)
                    {
                        // The filter lets an IOException through before the planned fault, which
                        // fails the test. After it, the loop goes on with the next operation on
                        // the same store.
                        refused.Add(open);
                    }
                }
            }
            catch (PowerCutException)
            {
                // The disk has to come back before the new store reads it. That store shares no
                // memory with the old one and knows just what survived.
                disk.Restart();
                refused.Add(open);
                store = new AtomicFilePushOutboxStore(root, protector, null, disk);
            }
            // The planned fault may still lie ahead when the loop made fewer calls than that, and
            // it must not hit the check.
            disk.CallsUntilFault = int.MaxValue;
            var found = (await store.ListAsync()).ToDictionary(record => record.Operation.OperationId);
            // A confirmed operation must be there even if a later call on it was refused; the
            // refusal excuses nothing but its state.
            foreach (var (id, state) in answered)
                Assert.True(found.ContainsKey(id) && (refused.Contains(id) || found[id].State == state), $"{id} is lost, seed {seed}");
            // A refused write may have reached the disk all the same.
            Assert.Empty(found.Keys.Except(answered.Keys).Except(refused));
            // After any of the faults the outbox must still take new work.
            await store.EnqueueAsync(Sample.Operation("after"));
        }
    }

    [Fact]
    public async Task ADamagedJournalIsMovedAsideAndAnEmptyOneStarted()
    {
        using var protector = Sample.Protector();
        var disk = new FailingDisk(new Random(1));
        var store = new AtomicFilePushOutboxStore("/outbox/damaged", protector, null, disk);
        await store.EnqueueAsync(Sample.Operation("a"));
        await store.EnqueueAsync(Sample.Operation("b"));
        var slots = disk.Files.Keys.Order(StringComparer.Ordinal).ToArray();
        // Two saves fill two slots, and the exact list also shows that no temporary file is left
        // behind.
        Assert.Equal(["endpoint-outbox.v1.a.journal", "endpoint-outbox.v1.b.journal"], slots.Select(Path.GetFileName));

        // The newer journal is damaged: the state before it is still there.
        disk.Files[slots[0]][50] ^= 1;
        Assert.Equal(["a"], (await store.ListAsync()).Select(record => record.Operation.OperationId));
        // With both slots damaged there is nothing to fall back on, and the store reports an empty
        // queue instead of throwing.
        disk.Files[slots[1]][50] ^= 1;
        Assert.Empty(await store.ListAsync());
        // The new journal counts from 1 again, and both damaged files are kept under another name.
        Assert.Equal(1, (await store.EnqueueAsync(Sample.Operation("c"))).QueueOrdinal);
        Assert.Equal(2, disk.Files.Keys.Count(path => path.Contains("CorruptOutbox")));

        // Sound, but sealed with other keys: nothing is touched.
        using var other = Sample.Protector(9);
        // A wrong key must not pass for damage, or the sound journal would be moved aside. The
        // last line reads it again with the right keys.
        await Assert.ThrowsAsync<PushOutboxProtectionException>(
            () => new AtomicFilePushOutboxStore("/outbox/damaged", other, null, disk).ListAsync());
        Assert.Single(await store.ListAsync());
    }

    [Fact]
    public async Task TheQueueRefusesWhatWouldBreakIt()
    {
        using var folder = new TemporaryFolder();
        using var protector = Sample.Protector();
        // Neither of the two folder levels exists yet, so the store has to create both.
        var store = new AtomicFilePushOutboxStore(Path.Combine(folder.Path, "new", "er"), protector, new PushOutboxStoreOptions(maximumOperations: 3));
        Assert.Null(await store.GetAsync("a"));
        var first = await store.EnqueueAsync(Sample.Operation("a"));
        // Queuing the same content under the same id again returns the record already there, with
        // its ordinal, and takes no second place.
        Assert.Equal(first.QueueOrdinal, (await store.EnqueueAsync(Sample.Operation("a"))).QueueOrdinal);
        await Refuses("An outbox operation ID was reused with different request content.", Sample.Operation("a", body: "{}"));
        await store.EnqueueAsync(Sample.Operation("d", kind: PushOutboxOperationKind.DeleteInstallation));
        // This is the very operation accepted twice above. The barrier is checked before the
        // repeat is recognised, so even a repeat is refused.
        await Refuses("No operation can be queued after an installation delete barrier.", Sample.Operation("a"));
        await Refuses(
            "No operation can be queued after an installation delete barrier.",
            Sample.Operation("d2", kind: PushOutboxOperationKind.DeleteInstallation));
        // The barrier holds for i1 alone. With a, d and b the limit of 3 is reached.
        await store.EnqueueAsync(Sample.Operation("b", installation: "i2", kind: PushOutboxOperationKind.OpenedEvent));
        await Refuses("The outbox operation-count limit has been reached.", Sample.Operation("c", installation: "i2"));

        // An event that was reported makes room.
        Assert.Equal("a", (await store.TryClaimDispatchableAsync(Now, Lease, "w"))!.Operation.OperationId);
        // d has to wait behind a, which is claimed, so the next free operation is b of the other
        // installation.
        Assert.Equal("b", (await store.TryClaimDispatchableAsync(Now, Lease, "w"))!.Operation.OperationId);
        await store.AcknowledgeStepAsync("b", "step1", "w", Now);
        // The ordinals 1 to 3 went to a, d and b. The refused calls used none up.
        Assert.Equal(4, (await store.EnqueueAsync(Sample.Operation("c", installation: "i2"))).QueueOrdinal);

        async Task Refuses(string message, PushOutboxOperation operation) =>
            Assert.Equal(message, (await Assert.ThrowsAsync<InvalidOperationException>(() => store.EnqueueAsync(operation))).Message);
    }

    [Fact]
    public async Task AFullOutboxForgetsWhatHasFailedForGood()
    {
        using var protector = Sample.Protector();
        var store = new AtomicFilePushOutboxStore("/outbox/full", protector, new PushOutboxStoreOptions(maximumOperations: 3), new FailingDisk(new Random(1)));
        foreach (var id in (string[])["a", "b", "c"])
            await store.EnqueueAsync(Sample.Operation(id));
        foreach (var id in (string[])["a", "b"])
        {
            // The first claim gives a; its lasting failure lets the second one give b.
            await store.TryClaimDispatchableAsync(Now, Lease, "w");
            await store.FailStepPermanentlyAsync(id, "step1", "w", Now, "http_401");
        }
        await store.EnqueueAsync(Sample.Operation("d"));
        // One place was needed, so just the older failure, a, is dropped and b stays.
        Assert.Equal(["b", "c", "d"], (await store.ListAsync()).Select(record => record.Operation.OperationId));
    }

    /// <summary>By a year, while somebody took the first and tried the second.</summary>
    [Fact]
    public async Task AClockThatWasAheadHoldsNothingUp()
    {
        using var protector = Sample.Protector();
        var store = new AtomicFilePushOutboxStore("/outbox/ahead", protector, null, new FailingDisk(new Random(1)));
        await store.EnqueueAsync(Sample.Operation("a"));
        await store.EnqueueAsync(Sample.Operation("b", installation: "i2"));
        var ahead = Now.AddYears(1);
        // This claim on a runs until 30 seconds after the time that is a year ahead. The next call
        // then gets b, whose retry is set a minute after that time.
        await store.TryClaimDispatchableAsync(ahead, Lease, "A");
        await store.TryClaimDispatchableAsync(ahead, Lease, "A");
        await store.RecordRetryAsync("b", "step1", "A", ahead, ahead.AddMinutes(1), "network");
        // Seen from Now, the claim and the failed attempt both lie in the future. Waiting for
        // their times would block both operations for a year.
        Assert.Equal(["a", "b"], (await store.ListDispatchableAsync(Now)).Select(record => record.Operation.OperationId));
    }

    [Fact]
    public async Task AClaimKeepsOthersOutUntilItsTimeIsOver()
    {
        using var protector = Sample.Protector();
        var store = new AtomicFilePushOutboxStore("/outbox/claims", protector, null, new FailingDisk(new Random(1)));
        await store.EnqueueAsync(Sample.Operation("a", steps: 2));
        await store.EnqueueAsync(Sample.Operation("b"));
        await store.EnqueueAsync(Sample.Operation("c", installation: "i2"));

        await store.TryClaimDispatchableAsync(Now, Lease, "A");
        // After 10 of 30 seconds a is still claimed and b waits behind it.
        Assert.Equal(["c"], (await store.ListDispatchableAsync(Now.AddSeconds(10))).Select(record => record.Operation.OperationId));
        // A lease ends at its exact expiry: at 30 seconds B gets the operation, until second 60.
        Assert.Equal("a", (await store.TryClaimDispatchableAsync(Now + Lease, Lease, "B"))!.Operation.OperationId);
        await Refuses("The outbox claim is not owned by this worker.", () => store.AcknowledgeStepAsync("a", "step1", "A", Now));
        // B's claim began at second 30, so a report dated at second 0 cannot belong to it.
        await Refuses("The outbox claim timestamp precedes its acquisition.", () => store.AcknowledgeStepAsync("a", "step1", "B", Now));
        // Second 60 is the expiry itself, and a claim that has run out cannot be renewed.
        await Refuses("The outbox claim has expired.", () => store.RenewClaimAsync("a", "B", Now + 2 * Lease, Lease));
        var later = Now + Lease;
        await Refuses("Only the current pending outbox step can be updated.", () => store.AcknowledgeStepAsync("a", "step2", "B", later));

        // A step that waits holds back its installation, not the others.
        await store.RecordRetryAsync("a", "step1", "B", later, later.AddMinutes(1), "network");
        Assert.Equal("c", (await store.TryClaimDispatchableAsync(later, Lease, "B"))!.Operation.OperationId);
        // a waits for its retry, b stands behind it and c is claimed, even though by the same
        // worker.
        Assert.Null(await store.TryClaimDispatchableAsync(later, Lease, "B"));
        // Second 90 is the exact time of the retry, and a can be claimed at that moment.
        later = later.AddMinutes(1);
        await store.TryClaimDispatchableAsync(later, Lease, "B");
        // The next attempt is allowed at once, but the single refresh of this step is now used up.
        await store.RecordAuthenticationRefreshAsync("a", "step1", "B", later, later);
        await store.TryClaimDispatchableAsync(later, Lease, "B");
        await Refuses(
            "The authorization refresh allowance has already been used.",
            () => store.RecordAuthenticationRefreshAsync("a", "step1", "B", later, later));
        // The refused second refresh left the claim intact, so the same worker can still
        // acknowledge.
        Assert.Equal("step2", (await store.AcknowledgeStepAsync("a", "step1", "B", later, default, 7, "active")).NextPendingStep!.Step.StepId);
        await store.TryClaimDispatchableAsync(later, Lease, "B");
        var failed = await store.FailStepPermanentlyAsync("a", "step2", "B", later, "http_404");
        Assert.Equal((PushOutboxOperationState.FailedPermanently, later), (failed.State, failed.TerminalAt!.Value));
        // The retry, the refresh and the acknowledgement make three. The lapsed claim of A and the
        // refused calls do not count.
        Assert.Equal(3, failed.Steps[0].AttemptCount);

        // The failure lets the next one go, and is never forgotten.
        Assert.Equal("b", (await store.TryClaimDispatchableAsync(later, Lease, "B"))!.Operation.OperationId);
        await store.AcknowledgeStepAsync("b", "step1", "B", later);
        // The limit is exclusive: b finished at exactly this time and goes one tick later. The
        // failed a and the open c are not counted.
        Assert.Equal(0, await store.PruneSucceededAsync(later));
        Assert.Equal(1, await store.PruneSucceededAsync(later.AddTicks(1)));

        static async Task Refuses(string message, Func<Task> call) =>
            Assert.Equal(message, (await Assert.ThrowsAsync<InvalidOperationException>(call)).Message);
    }
}
