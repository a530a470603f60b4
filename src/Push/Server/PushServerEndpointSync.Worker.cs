namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// The worker: claims what is due, sends its next request and records what came of it. It remembers nothing itself, so that after a crash
/// the next one goes on where this one was; a request may be sent twice then, with the same key.
/// </summary>
public sealed partial class PushServerEndpointSync
{
    private static readonly TimeSpan LongestIdleWait = TimeSpan.FromMinutes(10);

    private void SignalWork()
    {
        try
        {
            workSignal.Release();
        }
        catch (Exception exception) when (exception is SemaphoreFullException or ObjectDisposedException)
        {
            // The worker will look anyway, or has ended.
        }
    }

    /// <summary>A step has come further: those who wait for the operation's end look again.</summary>
    private void SignalProgress()
    {
        Interlocked.Exchange(ref progress, new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)).TrySetResult();
        SignalWork();
    }

    private async Task RunWorkerAsync(CancellationToken cancellationToken)
    {
        while (!cancellationToken.IsCancellationRequested)
        {
            PushOutboxRecord? claimed = null;
            try
            {
                claimed = await store.TryClaimDispatchableAsync(DateTimeOffset.UtcNow, syncOptions.LeaseDuration, ownerId, cancellationToken)
                    .ConfigureAwait(false);
                if (claimed is null)
                    await WaitForWorkAsync(cancellationToken).ConfigureAwait(false);
                else
                    await DispatchClaimAsync(claimed, cancellationToken).ConfigureAwait(false);
            }
            catch (Exception exception)
            {
                if (claimed is not null)
                    await TryReleaseClaimAsync(claimed.Operation.OperationId).ConfigureAwait(false);
                if (exception is OperationCanceledException && cancellationToken.IsCancellationRequested)
                    return;
                await Task.Delay(syncOptions.IdlePollInterval, cancellationToken).Ended().ConfigureAwait(false);
            }
        }
    }

    /// <summary>
    /// Sleeps until something is queued here or falls due. An outbox in which nothing waits is hardly looked at: another
    /// process delivers what it queues, unless it has died.
    /// </summary>
    private async Task WaitForWorkAsync(CancellationToken cancellationToken)
    {
        var records = await store.ListAsync(cancellationToken).ConfigureAwait(false);
        var now = DateTimeOffset.UtcNow;
        var wait = LongestIdleWait;
        foreach (var installation in records.Where(record => record.NextPendingStep is not null).GroupBy(record => record.Operation.InstallationId))
        {
            var head = installation.MinBy(record => record.QueueOrdinal)!;
            var until = head.LeaseExpiresAt > now ? syncOptions.IdlePollInterval : head.NextPendingStep!.NextAttemptAt - now;
            if (!(until > TimeSpan.Zero))
                until = syncOptions.IdlePollInterval;
            if (until < wait)
                wait = until.Value;
        }
        await workSignal.WaitAsync(wait, cancellationToken).ConfigureAwait(false);
    }

    private async Task TryReleaseClaimAsync(string operationId) =>
        await store.ReleaseClaimAsync(operationId, ownerId).Ended().ConfigureAwait(false);

    private async Task DispatchClaimAsync(PushOutboxRecord record, CancellationToken cancellationToken)
    {
        var operation = record.Operation;
        if (record.NextPendingStep is not { } progressOfStep)
        {
            await TryReleaseClaimAsync(operation.OperationId).ConfigureAwait(false);
            return;
        }
        var step = progressOfStep.Step;
        var now = DateTimeOffset.UtcNow;
        var isEvent = PushOutboxOperation.IsEventKind(operation.Kind);
        if (operation.ServerBaseUrl != clientOptions.BaseUri.AbsoluteUri)
        {
            await FailAsync("backend_base_url_mismatch", now).ConfigureAwait(false);
            return;
        }
        if (!PushServerStepIds.TryGetSemantics(step.StepId, out var semantics)
            || isEvent != (semantics == PushServerStepSemantics.EventRecord))
        {
            await FailAsync("invalid_operation_step", now).ConfigureAwait(false);
            return;
        }
        var deliveryId = isEvent ? TryGetStoredEventDeliveryId(step.JsonBody) : null;
        if (isEvent && deliveryId is null)
        {
            await FailAsync("stored_event_request_invalid", now).ConfigureAwait(false);
            return;
        }
        PushHttpRequest request;
        try
        {
            request = new PushHttpRequest(
                step.Method, step.PathSegments, step.JsonBody,
                step.IdempotencyKey is null ? null : [KeyValuePair.Create("Idempotency-Key", step.IdempotencyKey)]);
        }
        catch (Exception)
        {
            await FailAsync("stored_request_invalid", now).ConfigureAwait(false);
            return;
        }

        var attempt = progressOfStep.AttemptCount + 1;
        PushHttpClassification outcome;
        try
        {
            var response = await transport.SendAsync(request, cancellationToken).ConfigureAwait(false);
            outcome = classifier.ClassifyResponse(operation.Kind, semantics, response, attempt, operation.CreatedAt, deliveryId);
        }
        catch (PushHttpTransportException exception)
        {
            // A transport that ends with us says nothing about the request.
            cancellationToken.ThrowIfCancellationRequested();
            outcome = classifier.ClassifyException(operation.Kind, semantics, exception, attempt, operation.CreatedAt);
        }
        catch (Exception exception) when (exception is not OperationCanceledException)
        {
            await FailAsync("unexpected_transport_failure", DateTimeOffset.UtcNow).ConfigureAwait(false);
            return;
        }
        await RecordAsync().ConfigureAwait(false);

        async Task RecordAsync()
        {
            now = DateTimeOffset.UtcNow;
            if (outcome.Kind == PushHttpClassificationKind.Succeeded)
            {
                var updated = await store.AcknowledgeStepAsync(
                    operation.OperationId, step.StepId, ownerId, now, cancellationToken, outcome.ServerRevision, outcome.ServerStatus)
                    .ConfigureAwait(false);
                SignalProgress();
                if (updated.State == PushOutboxOperationState.Succeeded)
                    await store.PruneSucceededAsync(now - syncOptions.SucceededRetention, cancellationToken).ConfigureAwait(false);
            }
            else if (outcome.Kind == PushHttpClassificationKind.RetryAt)
            {
                await store.RecordRetryAsync(
                    operation.OperationId, step.StepId, ownerId, now, outcome.RetryAt!.Value < now ? now : outcome.RetryAt.Value,
                    outcome.SafeCode, cancellationToken).ConfigureAwait(false);
                SignalWork();
            }
            else if (outcome.AllowsAuthenticationRefresh && challengeHandler is not null && progressOfStep.AuthenticationRefreshCount == 0)
            {
                await RefreshAsync(challengeHandler).ConfigureAwait(false);
            }
            else
            {
                await FailAsync(outcome.SafeCode, now).ConfigureAwait(false);
            }
        }

        async Task RefreshAsync(IPushAuthorizationChallengeHandler handler)
        {
            await store.RenewClaimAsync(operation.OperationId, ownerId, DateTimeOffset.UtcNow, syncOptions.LeaseDuration, cancellationToken)
                .ConfigureAwait(false);
            var context = new PushAuthorizationContext(request.Method, PushHttpTransport.BuildRequestUri(clientOptions.BaseUri, request));
            if (!await TryRefreshAuthorizationAsync(handler, context, cancellationToken).ConfigureAwait(false))
            {
                await FailAsync("authorization_refresh_failed", DateTimeOffset.UtcNow).ConfigureAwait(false);
                return;
            }
            now = DateTimeOffset.UtcNow;
            await store.RecordAuthenticationRefreshAsync(operation.OperationId, step.StepId, ownerId, now, now, cancellationToken)
                .ConfigureAwait(false);
            SignalWork();
        }

        async Task FailAsync(string code, DateTimeOffset time)
        {
            await store.FailStepPermanentlyAsync(operation.OperationId, step.StepId, ownerId, time, code, cancellationToken)
                .ConfigureAwait(false);
            SignalProgress();
        }
    }

    private async Task<bool> TryRefreshAuthorizationAsync(
        IPushAuthorizationChallengeHandler handler, PushAuthorizationContext context, CancellationToken cancellationToken)
    {
        using var deadline = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        deadline.CancelAfter(clientOptions.RequestTimeout);
        try
        {
            if (handler.OnAuthorizationRejectedAsync(context, deadline.Token) is not { } challenge)
                return false;
            await challenge.WithCancellation(deadline.Token).ConfigureAwait(false);
            return true;
        }
        catch (Exception exception)
        {
            if (exception is OperationCanceledException)
                cancellationToken.ThrowIfCancellationRequested();
            return false;
        }
    }

    private static string? TryGetStoredEventDeliveryId(string? body)
    {
        if (string.IsNullOrWhiteSpace(body))
            return null;
        try
        {
            return PushJson.ParseObject(body).GetValueOrDefault("deliveryId") is string { Length: > 0 and <= 512 } id && id.Trim() == id
                ? id
                : null;
        }
        catch (Exception exception) when (exception is FormatException or ArgumentException)
        {
            return null;
        }
    }
}
