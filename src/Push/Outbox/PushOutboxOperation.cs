namespace Tamberly.Beaconry.ServerClient;

/// <summary>Stored by value.</summary>
public enum PushOutboxOperationKind
{
    UpsertEndpoint = 0,
    DeactivateEndpoint = 1,
    DeleteInstallation = 2,
    ReceivedEvent = 3,
    OpenedEvent = 4,
    UpdateClientMetadata = 5,
}

/// <summary>Something that the push server must learn: for whom, where, and in which requests, one after the other.</summary>
public sealed class PushOutboxOperation
{
    public const int MaximumOperationIdUtf8Bytes = 128;
    public const int MaximumInstallationIdUtf8Bytes = 256;
    public const int MaximumServerBaseUrlUtf8Bytes = 4096;
    public const int MaximumSteps = 16;

    /// <param name="observedAt">When the state or event that this tells of was seen.</param>
    public PushOutboxOperation(
        string operationId,
        string installationId,
        string serverBaseUrl,
        PushOutboxOperationKind kind,
        long clientSequence,
        DateTimeOffset observedAt,
        DateTimeOffset createdAt,
        IEnumerable<PushOutboxStep> steps,
        bool allowInsecureHttpForDevelopment)
    {
        OperationId = PushOutboxValidation.RequireIdentifier(operationId, nameof(operationId), MaximumOperationIdUtf8Bytes);
        InstallationId = PushOutboxValidation.RequireIdentifier(installationId, nameof(installationId), MaximumInstallationIdUtf8Bytes);
        if (serverBaseUrl is not null
            && PushOutboxValidation.GetUtf8ByteCount(serverBaseUrl, nameof(serverBaseUrl)) > MaximumServerBaseUrlUtf8Bytes)
            throw new ArgumentOutOfRangeException(nameof(serverBaseUrl), "The server base URL exceeds its UTF-8 byte limit.");
        ServerBaseUrl = new PushServerClientOptions(serverBaseUrl!, allowInsecureHttpForDevelopment).BaseUri.AbsoluteUri;
        if (PushOutboxValidation.GetUtf8ByteCount(ServerBaseUrl, nameof(serverBaseUrl)) > MaximumServerBaseUrlUtf8Bytes)
            throw new ArgumentOutOfRangeException(nameof(serverBaseUrl), "The canonical server base URL exceeds its UTF-8 byte limit.");
        if (!Enum.IsDefined(kind))
            throw new ArgumentOutOfRangeException(nameof(kind));
        Kind = kind;
        var lowestSequence = kind is PushOutboxOperationKind.UpsertEndpoint or PushOutboxOperationKind.DeactivateEndpoint ? 1 : 0;
        if (clientSequence < lowestSequence)
            throw new ArgumentOutOfRangeException(nameof(clientSequence));
        ClientSequence = clientSequence;
        PushOutboxValidation.ValidateTimestamp(observedAt, nameof(observedAt));
        PushOutboxValidation.ValidateTimestamp(createdAt, nameof(createdAt));
        ObservedAt = observedAt;
        CreatedAt = createdAt;
        Steps = CopySteps(steps);
    }

    public string OperationId { get; }

    public string InstallationId { get; }

    /// <summary>In the one form that <see cref="PushServerClientOptions.BaseUri"/> gives an address.</summary>
    public string ServerBaseUrl { get; }

    public PushOutboxOperationKind Kind { get; }

    public long ClientSequence { get; }

    public DateTimeOffset ObservedAt { get; }

    public DateTimeOffset CreatedAt { get; }

    public IReadOnlyList<PushOutboxStep> Steps { get; }

    /// <summary>Nothing of its installation may be queued behind it.</summary>
    public bool IsDeleteBarrier => Kind == PushOutboxOperationKind.DeleteInstallation;

    public static bool IsEventKind(PushOutboxOperationKind kind) =>
        kind is PushOutboxOperationKind.ReceivedEvent or PushOutboxOperationKind.OpenedEvent;

    private static IReadOnlyList<PushOutboxStep> CopySteps(IEnumerable<PushOutboxStep> steps)
    {
        ArgumentNullException.ThrowIfNull(steps);
        var copy = new List<PushOutboxStep>();
        foreach (var step in steps)
        {
            if (step is null)
                throw new ArgumentException("Outbox steps cannot contain null.", nameof(steps));
            if (copy.Count == MaximumSteps)
                throw new ArgumentException("An outbox operation has too many steps.", nameof(steps));
            if (copy.Exists(other => other.StepId == step.StepId))
                throw new ArgumentException("Outbox step IDs must be unique within an operation.", nameof(steps));
            copy.Add(step);
        }
        if (copy.Count == 0)
            throw new ArgumentException("At least one outbox step is required.", nameof(steps));
        return copy.AsReadOnly();
    }

    /// <summary>
    /// Tells a repeated request from a reused id. An event that is reported again is the same event whenever the report was made.
    /// </summary>
    public bool ContentEquals(PushOutboxOperation? other) =>
        other is not null
        && OperationId == other.OperationId
        && InstallationId == other.InstallationId
        && ServerBaseUrl == other.ServerBaseUrl
        && Kind == other.Kind
        && ClientSequence == other.ClientSequence
        && PushOutboxValidation.TimestampEquals(ObservedAt, other.ObservedAt)
        && (IsEventKind(Kind) || PushOutboxValidation.TimestampEquals(CreatedAt, other.CreatedAt))
        && Steps.Count == other.Steps.Count
        && Steps.Zip(other.Steps).All(pair => pair.First.ContentEquals(pair.Second));

    public override string ToString() => FormattableString.Invariant($"Outbox operation ({Kind}, steps={Steps.Count})");
}
