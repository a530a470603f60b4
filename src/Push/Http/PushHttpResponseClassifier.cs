/*
 * Turns a server's answer, or the exception that came in its place, into a PushHttpClassification.
 * ClassifyResponse first tests the arguments, the pairing of step and operation, the status range
 * and the body's length; then a success goes to the reader for its step and the other statuses to
 * a switch. A 200 alone isn't enough: the JSON body must have the members and values that the step
 * calls for, with one exception for endpoints that are already gone. Retryable results of both
 * entry points pass through Retry, where the retry policy sets a time or gives up.
 */
using System.Globalization;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>The only place that knows what the push server's answers mean. Nothing that a server sends makes it fail.</summary>
public sealed class PushHttpResponseClassifier(PushRetryPolicy? retryPolicy = null)
{
    private readonly PushRetryPolicy retryPolicy = retryPolicy ?? new PushRetryPolicy();

    /// <param name="attemptCount">Attempts so far, this one included.</param>
    /// <param name="expectedDeliveryId">Only for events: the delivery that was reported.</param>
    public PushHttpClassification ClassifyResponse(
        PushOutboxOperationKind operationKind, PushServerStepSemantics step, PushHttpResponse response, int attemptCount,
        DateTimeOffset operationCreatedAt, string? expectedDeliveryId = null)
    {
        // Wrong arguments are the caller's mistake and throw; what the server sent becomes a
        // classification instead.
        Require(attemptCount, operationCreatedAt);
        ArgumentNullException.ThrowIfNull(response);
        var status = response.StatusCode;
        // Comes before any look at the answer: a step that doesn't belong to the operation is a
        // configuration failure even if the server said 200.
        if (!IsAllowed(operationKind, step))
            return InvalidStep(status);
        if (status is < 100 or > 599)
            return Protocol("invalid_http_status", status);
        // Comes before the status is weighed, so a 503 whose body doesn't match its byte count is
        // a permanent protocol failure, not a retry.
        if (!IsConsistent(response))
            return Protocol("invalid_response_body", status);
        if (step == PushServerStepSemantics.EventRecord)
        {
            // Other statuses of an event step fall through to the switch below, so a 404 there
            // ends as a permanent "http_404".
            if (status is 200 or 202)
                return ClassifyEvent(operationKind, response, expectedDeliveryId);
        }
        else if (status == 200)
        {
            return ClassifySuccess(step, response);
        }
        else if (status == 404 && step == PushServerStepSemantics.EndpointDeactivate)
        {
            // What isn't there gets no pushes.
            return PushHttpClassification.Success(status);
        }
        var code = string.Create(CultureInfo.InvariantCulture, $"http_{status}");
        // The order of the arms matters: 408, 425 and 429 also lie in 400 to 499 and must meet the
        // retry arm first. What is left for the last arm is below 400, for example a 204 where a
        // 200 was required, and becomes a protocol failure.
        return status switch
        {
            401 => PushHttpClassification.Permanent(PushHttpFailureCategory.Authentication, code, status),
            403 => PushHttpClassification.Permanent(PushHttpFailureCategory.Configuration, code, status),
            409 => ClassifyConflict(response, attemptCount, operationCreatedAt),
            410 => ClassifyGone(response),
            _ when IsRetryableStatus(status) => Retry(code, status, attemptCount, operationCreatedAt, RetryAfter(response)),
            >= 400 and <= 499 => PushHttpClassification.Permanent(PushHttpFailureCategory.Request, code, status),
            _ => Protocol(code, status),
        };
    }

    /// <summary>
    /// Only a timeout or a network failure is retried, and without a server's wish for the delay,
    /// since there is no answer to read it from. The rest would fail again in the same way or need
    /// someone to act.
    /// </summary>
    public PushHttpClassification ClassifyException(
        PushOutboxOperationKind operationKind, PushServerStepSemantics step, PushHttpTransportException exception, int attemptCount,
        DateTimeOffset operationCreatedAt)
    {
        Require(attemptCount, operationCreatedAt);
        ArgumentNullException.ThrowIfNull(exception);
        var status = exception.StatusCode;
        if (!IsAllowed(operationKind, step))
            return InvalidStep(status);
        return exception.FailureKind switch
        {
            PushHttpFailureKind.Authorization =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.Authentication, "authorization", status),
            PushHttpFailureKind.Timeout => Retry("timeout", status, attemptCount, operationCreatedAt, null),
            PushHttpFailureKind.Network => Retry("network", status, attemptCount, operationCreatedAt, null),
            PushHttpFailureKind.RequestTooLarge =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.Request, "request_too_large", status),
            PushHttpFailureKind.ResponseTooLarge => Protocol("response_too_large", status),
            PushHttpFailureKind.InvalidResponse => Protocol("invalid_response", status),
            PushHttpFailureKind.Disposed =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.Transport, "transport_disposed", status),
            _ => Protocol("unknown_transport_failure", status),
        };
    }

    /// <summary>
    /// Covers the whole 5xx range, so 501 is retried just like 503.
    /// </summary>
    public static bool IsRetryableStatus(int status) => status is 408 or 425 or 429 or (>= 500 and <= 599);

    /// <summary>
    /// The count includes the current attempt, so it starts at 1. A default timestamp means that
    /// the field was never filled, and the retry policy is given that time.
    /// </summary>
    private static void Require(int attemptCount, DateTimeOffset operationCreatedAt)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(attemptCount, 1);
        if (operationCreatedAt == default)
            throw new ArgumentException("An operation creation timestamp is required.", nameof(operationCreatedAt));
    }

    /// <summary>
    /// Lists which server steps each operation may consist of; deleting an installation, for
    /// instance, may deactivate its endpoint as well. A new operation kind yields false, and so
    /// "invalid_operation_step", until it is added here.
    /// </summary>
    private static bool IsAllowed(PushOutboxOperationKind operationKind, PushServerStepSemantics step) => operationKind switch
    {
        PushOutboxOperationKind.UpsertEndpoint => step is PushServerStepSemantics.InstallationMutation or PushServerStepSemantics.EndpointUpsert,
        PushOutboxOperationKind.DeactivateEndpoint => step is PushServerStepSemantics.EndpointDeactivate,
        PushOutboxOperationKind.DeleteInstallation =>
            step is PushServerStepSemantics.EndpointDeactivate or PushServerStepSemantics.InstallationDelete,
        PushOutboxOperationKind.ReceivedEvent or PushOutboxOperationKind.OpenedEvent => step is PushServerStepSemantics.EventRecord,
        PushOutboxOperationKind.UpdateClientMetadata => step is PushServerStepSemantics.InstallationMutation,
        _ => false,
    };

    private static PushHttpClassification InvalidStep(int? status) =>
        PushHttpClassification.Permanent(PushHttpFailureCategory.Configuration, "invalid_operation_step", status);

    /// <summary>
    /// For answers that don't fit what is expected of the server. They are permanent, so no retry
    /// is scheduled.
    /// </summary>
    private static PushHttpClassification Protocol(string code, int? status, long? revision = null, string? serverStatus = null) =>
        PushHttpClassification.Permanent(PushHttpFailureCategory.Protocol, code, status, revision, serverStatus);

    /// <summary>
    /// The body must be as many UTF-8 bytes long as the response claims: "é" is one character but
    /// needs a count of 2. The limits come first, so an oversized text isn't counted at all.
    /// </summary>
    private static bool IsConsistent(PushHttpResponse response)
    {
        if (response.BodyByteCount > PushServerClientOptions.AbsoluteMaxBodyBytes
            || response.Body.Length > PushServerClientOptions.AbsoluteMaxBodyBytes)
            return false;
        try
        {
            return PushHttpValidation.GetUtf8ByteCount(response.Body, nameof(response)) == response.BodyByteCount;
        }
        catch (ArgumentException)
        {
            // Text that can't be counted as UTF-8 is treated as a mismatch, not passed on as an
            // exception.
            return false;
        }
    }

    private PushHttpClassification Retry(
        string code, int? status, int attemptCount, DateTimeOffset operationCreatedAt, string? retryAfter)
    {
        // When the policy gives no time, its own code replaces the one passed in: after too many
        // tries "http_503" no longer shows, though the status 503 does.
        var schedule = retryPolicy.Schedule(attemptCount, operationCreatedAt, retryAfter);
        return schedule.RetryAt is { } retryAt
            ? PushHttpClassification.Retry(code, status, retryAt)
            : PushHttpClassification.Permanent(PushHttpFailureCategory.RetryLimit, schedule.SafeCode!, status);
    }

    /// <summary>
    /// A missing header yields a default pair, whose value is null. The comparison ignores letter
    /// case by itself and so doesn't depend on how the dictionary was built.
    /// </summary>
    private static string? RetryAfter(PushHttpResponse response) => response.Headers
        .FirstOrDefault(header => header.Key.Equals("Retry-After", StringComparison.OrdinalIgnoreCase)).Value;

    /// <summary>
    /// Null stands for a body that can't be parsed as an object; callers turn that into a protocol
    /// failure.
    /// </summary>
    private static IReadOnlyDictionary<string, object?>? ReadObject(string body)
    {
        try
        {
            return PushJson.ParseObject(body);
        }
        catch (Exception exception) when (exception is FormatException or ArgumentException)
        {
            return null;
        }
    }

    /// <summary>
    /// Null covers a missing member, one of another type, an empty or overlong text, and one with
    /// blanks around it: " active" is not accepted as "active".
    /// </summary>
    private static string? Text(IReadOnlyDictionary<string, object?> body, string name, int maximumLength) =>
        body.GetValueOrDefault(name) is string { Length: > 0 } text && text.Length <= maximumLength && text.Trim() == text ? text : null;

    private static PushHttpClassification ClassifySuccess(PushServerStepSemantics step, PushHttpResponse response)
    {
        var status = response.StatusCode;
        if (ReadObject(response.Body) is not { } body)
            return Protocol("invalid_success_body", status);
        // Only the type is tested: false counts as success just like true, and a missing or
        // non-boolean member is a protocol failure.
        if (step == PushServerStepSemantics.InstallationDelete)
            return body.GetValueOrDefault("deleted") is bool
                ? PushHttpClassification.Success(status)
                : Protocol("invalid_delete_body", status);
        // A missing member, a text such as "7" and a negative number all give null, which both
        // kinds of step below reject.
        var revision = body.GetValueOrDefault("revision") is long and >= 0 ? (long?)body["revision"] : null;
        var serverStatus = Text(body, "status", 64);
        // The arm for missing values comes first, so the later ones can rely on both. A 200 that
        // reports "deleted" is a permanent failure with a category of its own, which lets the
        // caller tell it from a malformed answer.
        if (step == PushServerStepSemantics.InstallationMutation)
            return (revision, serverStatus) switch
            {
                (null, _) or (_, null) => Protocol("invalid_installation_body", status),
                (_, "deleted") => PushHttpClassification.Permanent(
                    PushHttpFailureCategory.InstallationDeleted, "installation_deleted", status, revision, serverStatus),
                (_, "active") => PushHttpClassification.Success(status, revision, serverStatus),
                _ => Protocol("unexpected_installation_status", status, revision),
            };
        // Only the two endpoint steps get this far, and they need all three members.
        if (revision is null || serverStatus is null || body.GetValueOrDefault("stale") is not bool isStale)
            return Protocol("invalid_endpoint_body", status);
        if (serverStatus is not ("active" or "disabled"))
            return Protocol("unexpected_endpoint_status", status, revision);
        // Tested before the status is compared with the step, so a stale answer is a conflict even
        // if its status is the one hoped for.
        if (isStale)
            return PushHttpClassification.Permanent(PushHttpFailureCategory.Conflict, "endpoint_stale", status, revision, serverStatus);
        // The status must be what the step wanted to bring about: an upsert answered with
        // "disabled" is unexpected, though the same word is right for a deactivation.
        return serverStatus == (step == PushServerStepSemantics.EndpointUpsert ? "active" : "disabled")
            ? PushHttpClassification.Success(status, revision, serverStatus)
            : Protocol("unexpected_endpoint_status", status, revision, serverStatus);
    }

    private static PushHttpClassification ClassifyEvent(
        PushOutboxOperationKind operationKind, PushHttpResponse response, string? expectedDeliveryId)
    {
        var status = response.StatusCode;
        // A single missing or mistyped member fails the whole answer; the variables are set only
        // if every test passes.
        if (ReadObject(response.Body) is not { } body
            || Text(body, "deliveryId", 512) is not { } deliveryId
            || Text(body, "kind", 64) is not { } kind
            || body.GetValueOrDefault("accepted") is not bool isAccepted
            || body.GetValueOrDefault("replayed") is not bool isReplayed)
            return Protocol("invalid_event_body", status);
        // A missing expected id fails too, so whoever reports an event has to pass the delivery id
        // along.
        if (string.IsNullOrWhiteSpace(expectedDeliveryId) || deliveryId != expectedDeliveryId)
            return Protocol("unexpected_event_delivery_id", status);
        // IsAllowed lets only received and opened events reach this step, so whatever isn't
        // received is opened.
        if (kind != (operationKind == PushOutboxOperationKind.ReceivedEvent ? "received" : "opened"))
            return Protocol("unexpected_event_kind", status);
        // A new event is 202, accepted and not replayed; a repeated one is 200, not accepted and
        // replayed. Both are successes, and any mix, such as 202 with replayed true, is not.
        return (status, isAccepted, isReplayed) is (202, true, false) or (200, false, true)
            ? PushHttpClassification.Success(status)
            : Protocol("unexpected_event_disposition", status);
    }

    /// <summary>The server may name its error in any of three members, or in several if they agree.</summary>
    private static string? ServerErrorCode(PushHttpResponse response)
    {
        if (ReadObject(response.Body) is not { } body)
            return null;
        string? code = null;
        foreach (var name in new[] { "title", "error", "code" })
        {
            if (!body.ContainsKey(name))
                continue;
            var text = Text(body, name, 128);
            // A member that is present but unusable spoils the result instead of being skipped.
            // With title "a" and code "b" the answer is null; with only error "a" it is "a".
            if (text is null || (code is not null && code != text))
                return null;
            code = text;
        }
        return code;
    }

    /// <summary>
    /// Of all conflicts only a request still in progress is worth another try, after the delay the
    /// server may have named. The rest are permanent, and codes without an arm of their own are
    /// reported as "http_409".
    /// </summary>
    private PushHttpClassification ClassifyConflict(PushHttpResponse response, int attemptCount, DateTimeOffset operationCreatedAt)
    {
        var status = response.StatusCode;
        return ServerErrorCode(response) switch
        {
            null => Protocol("invalid_conflict_body", status),
            "idempotency_request_in_progress" =>
                Retry("idempotency_request_in_progress", status, attemptCount, operationCreatedAt, RetryAfter(response)),
            "idempotency_key_reused" =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.Conflict, "idempotency_key_reused", status),
            "app_provider_binding_mismatch" =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.Conflict, "app_provider_binding_mismatch", status),
            _ => PushHttpClassification.Permanent(PushHttpFailureCategory.Conflict, "http_409", status),
        };
    }

    /// <summary>
    /// A 410 means a deleted installation only if the server says so by name. With another code it
    /// is an ordinary request failure, and without a readable code a protocol failure.
    /// </summary>
    private static PushHttpClassification ClassifyGone(PushHttpResponse response)
    {
        var status = response.StatusCode;
        return ServerErrorCode(response) switch
        {
            null => Protocol("invalid_gone_body", status),
            "installation_deleted" =>
                PushHttpClassification.Permanent(PushHttpFailureCategory.InstallationDeleted, "installation_deleted", status),
            _ => PushHttpClassification.Permanent(PushHttpFailureCategory.Request, "http_410", status),
        };
    }
}
