namespace Tamberly.Beaconry.ServerClient;

/// <summary>One request of an operation, as it will be sent however often it takes.</summary>
public sealed class PushOutboxStep
{
    public const int MaximumStepIdUtf8Bytes = 128;
    public const int MaximumIdempotencyKeyUtf8Bytes = 256;
    public const int MaximumJsonBodyUtf8Bytes = 1_048_576;
    public const int MaximumPathSegments = PushHttpRequest.MaximumPathSegments;

    /// <param name="stepId">Names the step within its operation and says what its answer means.</param>
    /// <param name="pathSegments">Below the server's address, not escaped.</param>
    public PushOutboxStep(
        string stepId, PushHttpMethod method, IEnumerable<string> pathSegments, string? jsonBody, string? idempotencyKey)
    {
        StepId = PushOutboxValidation.RequireIdentifier(stepId, nameof(stepId), MaximumStepIdUtf8Bytes);
        if (!Enum.IsDefined(method))
            throw new ArgumentOutOfRangeException(nameof(method));
        Method = method;
        PathSegments = PushHttpValidation.CopyPath(pathSegments);
        if (PathSegments.Count == 0)
            throw new ArgumentException("At least one HTTP path segment is required.", nameof(pathSegments));
        if (jsonBody is not null)
        {
            if (PushOutboxValidation.GetUtf8ByteCount(jsonBody, nameof(jsonBody)) is < 1 or > MaximumJsonBodyUtf8Bytes)
                throw new ArgumentOutOfRangeException(nameof(jsonBody), "The JSON body must be between one byte and one MiB.");
            PushJson.Parse(jsonBody);
        }
        JsonBody = jsonBody;
        if (idempotencyKey is not null)
        {
            PushOutboxValidation.RequireIdentifier(idempotencyKey, nameof(idempotencyKey), MaximumIdempotencyKeyUtf8Bytes);
            PushHttpValidation.ValidateHeaderValue(idempotencyKey, nameof(idempotencyKey), MaximumIdempotencyKeyUtf8Bytes);
        }
        IdempotencyKey = idempotencyKey;
    }

    public string StepId { get; }

    public PushHttpMethod Method { get; }

    public IReadOnlyList<string> PathSegments { get; }

    public string? JsonBody { get; }

    public string? IdempotencyKey { get; }

    public bool ContentEquals(PushOutboxStep? other) =>
        other is not null
        && StepId == other.StepId
        && JsonBody == other.JsonBody
        && IdempotencyKey == other.IdempotencyKey
        && Method == other.Method
        && PathSegments.SequenceEqual(other.PathSegments);

    public override string ToString()
    {
        var bodyBytes = JsonBody is null ? 0 : PushOutboxValidation.GetUtf8ByteCount(JsonBody, nameof(JsonBody));
        return FormattableString.Invariant($"Outbox step ({Method}, {PathSegments.Count} path segment(s), bodyBytes={bodyBytes})");
    }
}
