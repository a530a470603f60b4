using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Http;

public class ClassifierTests
{
    private const PushServerStepSemantics Patch = PushServerStepSemantics.InstallationMutation;
    private const PushServerStepSemantics Upsert = PushServerStepSemantics.EndpointUpsert;
    private const PushServerStepSemantics Deactivate = PushServerStepSemantics.EndpointDeactivate;
    private const PushServerStepSemantics Delete = PushServerStepSemantics.InstallationDelete;
    private const PushServerStepSemantics Event = PushServerStepSemantics.EventRecord;

    /// <summary>Bodies are written with single quotes.</summary>
    [Theory]
    [InlineData(Patch, 200, "{'revision':7,'status':'active'}", "Succeeded", "ok")]
    [InlineData(Patch, 200, "{'revision':7,'status':'deleted'}", "InstallationDeleted", "installation_deleted")]
    [InlineData(Patch, 200, "{'revision':7.0,'status':'active'}", "Protocol", "invalid_installation_body")]
    [InlineData(Patch, 200, "{'revision':7,'status':'paused'}", "Protocol", "unexpected_installation_status")]
    [InlineData(Patch, 200, "no", "Protocol", "invalid_success_body")]
    [InlineData(Patch, 204, "", "Protocol", "http_204")]
    [InlineData(Patch, 302, "", "Protocol", "http_302")]
    [InlineData(Patch, 404, "", "Request", "http_404")]
    [InlineData(Patch, 401, "", "Authentication", "http_401")]
    [InlineData(Patch, 403, "", "Configuration", "http_403")]
    [InlineData(Patch, 429, "", "RetryAt", "http_429")]
    [InlineData(Patch, 503, "", "RetryAt", "http_503")]
    [InlineData(Patch, 600, "", "Protocol", "invalid_http_status")]
    [InlineData(Upsert, 200, "{'stale':false,'revision':7,'status':'active'}", "Succeeded", "ok")]
    [InlineData(Upsert, 200, "{'stale':true,'revision':7,'status':'active'}", "Conflict", "endpoint_stale")]
    [InlineData(Upsert, 200, "{'stale':false,'revision':7,'status':'disabled'}", "Protocol", "unexpected_endpoint_status")]
    [InlineData(Upsert, 200, "{'stale':false,'revision':-1,'status':'active'}", "Protocol", "invalid_endpoint_body")]
    [InlineData(Upsert, 404, "", "Request", "http_404")]
    [InlineData(Deactivate, 404, "", "Succeeded", "ok")]
    [InlineData(Deactivate, 200, "{'stale':false,'revision':7,'status':'disabled'}", "Succeeded", "ok")]
    [InlineData(Delete, 200, "{'deleted':false}", "Succeeded", "ok")]
    [InlineData(Delete, 200, "{'deleted':1}", "Protocol", "invalid_delete_body")]
    [InlineData(Patch, 409, "{'code':'idempotency_request_in_progress'}", "RetryAt", "idempotency_request_in_progress")]
    [InlineData(Patch, 409, "{'code':'idempotency_key_reused','title':'idempotency_key_reused'}", "Conflict", "idempotency_key_reused")]
    [InlineData(Patch, 409, "{'code':'idempotency_key_reused','error':'other'}", "Protocol", "invalid_conflict_body")]
    [InlineData(Patch, 409, "{'code':'other'}", "Conflict", "http_409")]
    [InlineData(Patch, 410, "{'code':'installation_deleted'}", "InstallationDeleted", "installation_deleted")]
    [InlineData(Patch, 410, "gone", "Protocol", "invalid_gone_body")]
    [InlineData(Event, 202, "{'deliveryId':'d','kind':'opened','accepted':true,'replayed':false}", "Succeeded", "ok")]
    [InlineData(Event, 200, "{'deliveryId':'d','kind':'opened','accepted':false,'replayed':true}", "Succeeded", "ok")]
    [InlineData(Event, 200, "{'deliveryId':'d','kind':'opened','accepted':true,'replayed':false}", "Protocol", "unexpected_event_disposition")]
    [InlineData(Event, 202, "{'deliveryId':'e','kind':'opened','accepted':true,'replayed':false}", "Protocol", "unexpected_event_delivery_id")]
    [InlineData(Event, 202, "{'deliveryId':'d','kind':'received','accepted':true,'replayed':false}", "Protocol", "unexpected_event_kind")]
    public void EveryAnswerMeansOneThing(PushServerStepSemantics step, int status, string body, string outcome, string code)
    {
        var operation = step switch
        {
            Deactivate => PushOutboxOperationKind.DeactivateEndpoint,
            Delete => PushOutboxOperationKind.DeleteInstallation,
            Event => PushOutboxOperationKind.OpenedEvent,
            _ => PushOutboxOperationKind.UpsertEndpoint,
        };
        body = body.Replace('\'', '"');
        var response = new PushHttpResponse(status, body, body.Length, new Dictionary<string, string>());
        var result = new PushHttpResponseClassifier().ClassifyResponse(operation, step, response, 1, DateTimeOffset.UtcNow, "d");
        Assert.Equal(code, result.SafeCode);
        Assert.Equal(outcome, result.FailureCategory == PushHttpFailureCategory.None ? result.Kind.ToString() : result.FailureCategory.ToString());
    }

    [Theory]
    [InlineData(1, 0, null, 0.5, 1)]
    [InlineData(3, 0, null, 0, 3.2)]
    [InlineData(3, 0, null, 1, 4.8)]
    [InlineData(7, 0, null, 0.5, 64)]
    [InlineData(8, 0, null, 0.5, -1)] // No eighth retry.
    [InlineData(1, 0, "120", 0, 120)]
    [InlineData(1, 0, "0", 0, 1)]
    [InlineData(1, 0, "1.5", 0.5, 1)] // Neither a number nor a date.
    [InlineData(1, 0, "Wed, 23 Dec 2026 08:01:30 GMT", 0, 90)]
    [InlineData(1, 23.995, "60", 0, -1)] // After the operation's last hour.
    public void RetriesWaitLongerAndEnd(int attempt, double ageHours, string? retryAfter, double chance, double seconds)
    {
        var now = new DateTimeOffset(2026, 12, 23, 8, 0, 0, TimeSpan.Zero);
        var policy = new PushRetryPolicy(null, new Clock(now), new Chance(chance));
        var schedule = policy.Schedule(attempt, now - TimeSpan.FromHours(ageHours), retryAfter);
        Assert.Equal(seconds, schedule.RetryAt is { } retryAt ? (retryAt - now).TotalSeconds : -1, 3);
    }

    private sealed record Clock(DateTimeOffset UtcNow) : IPushRetryClock;

    private sealed record Chance(double Value) : IPushRetryRandom
    {
        public double NextUnitInterval() => Value;
    }
}
