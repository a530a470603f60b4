/*
 * Checks how endpoint changes and event reports travel from the outbox to the server: kept while
 * there is no network, sent in order afterwards, and refused with a telling error where they can't
 * succeed. The first two tests use a real PushHost. The others give the sync a ScriptedServer,
 * which answers from a list of status codes, or a disk in memory whose calls can be counted. A
 * submission only says that an operation was stored, its outcome comes from waiting for the
 * operation's id.
 */
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Server;

public class EndpointSyncTests
{
    [Fact]
    public async Task WhatWasQueuedWithoutANetworkArrivesInOrderAndOnce()
    {
        await using var host = await PushHost.Start();
        // Enrolling needs the server, so it comes before the server is stopped.
        var id = (await host.Enrollment.EnsureEnrolledAsync()).InstallationId;
        await host.StopServer();
        var sync = host.OpenSync();
        var upsert = await sync.UpsertAsync(host.Upsert(id, 1));
        var metadata = await sync.UpdateClientMetadataAsync("fablet", id, new PushClientMetadata(appVersion: "1.2", language: "fr"));
        await sync.EnqueueAsync(Report(host, id, PushEventReportKind.Received));
        // The same report twice: the server must end up with one event.
        await sync.EnqueueAsync(Report(host, id, PushEventReportKind.Received));
        Assert.Equal(PushSyncSubmissionDisposition.DurablyQueued, upsert.Disposition);
        // The program ends, the next one has a network.
        await sync.StopAsync();
        await host.RestartServer();
        // A new sync opens the same outbox, so what it sends can only come from what the first one
        // stored.
        var next = host.OpenSync();
        Assert.Equal(("active", 4L), await Outcome(next, upsert));
        Assert.Equal("active", (await next.WaitForCompletionAsync(metadata.Result.OperationId)).ServerStatus);

        // The next metadata are made from what the outbox still knows.
        await Outcome(next, await next.UpdateClientMetadataAsync("fablet", id, new PushClientMetadata(appVersion: "1.3")));
        host.Server.Read(records =>
        {
            var installation = Assert.Single(records.Installations);
            Assert.Equal(("token", 1, "en", true), (installation.RegistrationId, installation.ClientSequence, installation.Tags["language"], installation.Subscriptions["news"]));
            // The second update names only the version, so "fr" must have been carried over from
            // the first.
            Assert.Equal(("1.3", "fr"), (installation.Metadata["appVersion"], installation.Metadata["language"]));
            Assert.Equal("received", Assert.Single(records.Events).Kind);
            return 0;
        });

        var deactivation = new PushEndpointDeactivationRequest(id, host.Profile, null, "test", 3, DateTimeOffset.UtcNow);
        Assert.Equal("disabled", (await Outcome(next, await next.DeactivateAsync(deactivation))).Status);
        // The upsert carries 2 and the deactivation before it 3, so it is out of date. It is still
        // queued, and the refusal appears when its outcome is awaited.
        var late = await Assert.ThrowsAsync<PushSyncException>(async () => await Outcome(next, await next.UpsertAsync(host.Upsert(id, 2))));
        Assert.Equal(("endpoint_stale", PushSyncFailureKind.Conflict), (late.Failure.ErrorCode, late.Failure.Kind));

        var deletion = new PushInstallationDeletionRequest(id, host.Profile, DateTimeOffset.UtcNow);
        Assert.Equal("deleted", (await Outcome(next, await next.DeleteInstallationAsync(deletion))).Status);
        // After a deletion even the higher number 9 doesn't help. The outbox itself refuses, so
        // the call throws and there is no outcome to wait for.
        var behind = await Assert.ThrowsAsync<PushSyncException>(() => next.UpsertAsync(host.Upsert(id, 9)));
        Assert.Equal(("outbox_enqueue_failed", PushSyncFailureKind.Permanent), (behind.Failure.ErrorCode, behind.Failure.Kind));
    }

    /// <summary>
    /// The limit of 20 seconds turns an operation that never completes into a failed test instead
    /// of a hanging one.
    /// </summary>
    private static async Task<(string? Status, long? Revision)> Outcome(PushServerEndpointSync sync, PushSyncSubmission submission)
    {
        var result = await sync.WaitForCompletionAsync(submission.Result.OperationId).WaitAsync(TimeSpan.FromSeconds(20));
        return (result.ServerStatus, result.ServerRevision);
    }

    /// <summary>
    /// The time and the ids are fixed, so two calls with the same kind describe the same event.
    /// </summary>
    private static PushEventReportRequest Report(PushHost host, string id, PushEventReportKind kind) =>
        new("e1", kind, "fablet", id, host.Profile.BackendBaseUrl, "delivery1", new DateTimeOffset(2026, 1, 1, 0, 0, 0, default), null);

    [Fact]
    public async Task UnknownOperationsAndEventsCannotBeWaitedFor()
    {
        await using var host = await PushHost.Start();
        var id = (await host.Enrollment.EnsureEnrolledAsync()).InstallationId;
        var store = host.OpenStore();
        var sync = host.OpenSync(store);
        var unknown = await Assert.ThrowsAsync<PushSyncException>(() => sync.WaitForCompletionAsync("x"));
        Assert.Equal("outbox_operation_not_found", unknown.Failure.ErrorCode);
        await sync.EnqueueAsync(Report(host, id, PushEventReportKind.Opened));
        // The id is read from the store, where this report is the only operation. It exists, but
        // it is no endpoint operation, hence the other error code.
        var operationId = (await store.ListAsync())[0].Operation.OperationId;
        var report = await Assert.ThrowsAsync<PushSyncException>(() => sync.WaitForCompletionAsync(operationId));
        Assert.Equal("outbox_operation_not_endpoint_sync", report.Failure.ErrorCode);
        sync.Dispose();
        // The task is thrown away, so the exception has to come from the call itself. One kept
        // inside the task would go unnoticed.
        Assert.Throws<ObjectDisposedException>(() => { _ = sync.UpsertAsync(host.Upsert(id, 1)); });
    }

    [Fact]
    public async Task ARefusedCredentialIsRenewedOnce()
    {
        await using var host = await PushHost.Start();
        // One 401 for the first attempt and one for the attempt after the renewal. The second ends
        // the operation, so there is one challenge and no third request.
        var server = new ScriptedServer(401, 401);
        var sync = host.Keep(new PushServerEndpointSync(host.Options, host.OpenStore(), server, server));
        var submission = await sync.UpdateClientMetadataAsync("fablet", "i1", new PushClientMetadata());
        var fault = await Assert.ThrowsAsync<PushSyncException>(() => sync.WaitForCompletionAsync(submission.Result.OperationId));
        Assert.Equal(("http_401", PushSyncFailureKind.Authentication, 1), (fault.Failure.ErrorCode, fault.Failure.Kind, server.Challenges));
        // Each attempt brought the same key.
        Assert.Single(server.Keys.Distinct());
        Assert.Equal(2, server.Keys.Count);
    }

    /// <summary>An outbox in which nothing waits is left alone: no reading every second, and no writing at all.</summary>
    [Fact]
    public async Task AnIdleWorkerSleeps()
    {
        await using var host = await PushHost.Start();
        // The counter starts at the highest int and goes down with the calls to the disk, so the
        // difference below is the number of calls.
        var disk = new Outbox.FailingDisk(new Random(1)) { CallsUntilFault = int.MaxValue };
        var store = new AtomicFilePushOutboxStore("/outbox/idle", host.Protector, null, disk);
        var options = new PushServerEndpointSyncOptions(idlePollInterval: TimeSpan.FromMilliseconds(50));
        // This server has no answers at all: a request would fail on the empty list.
        using var sync = new PushServerEndpointSync(host.Options, store, new ScriptedServer(), null, options);
        await Task.Delay(400);
        // In 400 ms there is room for about 8 intervals of 50 ms. At least one call shows that the
        // worker looked at the outbox.
        Assert.InRange(int.MaxValue - disk.CallsUntilFault, 1, 10);
        Assert.Empty(disk.Files);
    }

    /// <summary>
    /// Answers the first request with the first status, the second with the second, and so on. More
    /// requests than statuses throw.
    /// </summary>
    private sealed class ScriptedServer(params int[] statuses) : IPushHttpTransport, IPushAuthorizationChallengeHandler
    {
        public List<string> Keys { get; } = [];

        public int Challenges { get; private set; }

        public Task<PushHttpResponse> SendAsync(PushHttpRequest request, CancellationToken cancellationToken)
        {
            // Added before the answer is chosen, so the count less one is this request's place: 0
            // for the first.
            Keys.Add(request.Headers["Idempotency-Key"]);
            return Task.FromResult(new PushHttpResponse(statuses[Keys.Count - 1], "{}", 2, new Dictionary<string, string>()));
        }

        public Task OnAuthorizationRejectedAsync(PushAuthorizationContext context, CancellationToken cancellationToken)
        {
            Challenges++;
            return Task.CompletedTask;
        }
    }
}
