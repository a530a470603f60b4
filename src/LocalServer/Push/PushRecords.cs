using System.Text.Json.Serialization;

namespace Fablet.LocalServer.Push;

/// <summary>What the push server keeps, all in one file.</summary>
public sealed class PushRecords
{
    public List<PushInstallation> Installations { get; set; } = [];

    public List<PushEvent> Events { get; set; } = [];
}

public sealed class PushInstallation
{
    public string Id { get; set; } = "";

    public string AppId { get; set; } = "";

    /// <summary>The credential itself is nobody's business but the installation's.</summary>
    public string CredentialHash { get; set; } = "";

    public long Revision { get; set; }

    public bool IsDeleted { get; set; }

    /// <summary>What the installation tells of program and device, by member, as it came.</summary>
    public SortedDictionary<string, string> Metadata { get; set; } = [];

    public SortedDictionary<string, string> Tags { get; set; } = [];

    public SortedDictionary<string, bool> Subscriptions { get; set; } = [];

    public bool IsActive { get; set; }

    /// <summary>The provider's token: where messages for this installation go.</summary>
    public string? RegistrationId { get; set; }

    /// <summary>Of the newest report on the endpoint. Older ones change nothing.</summary>
    public long ClientSequence { get; set; }

    /// <summary>The last answers by idempotency key, oldest first.</summary>
    public List<PushAnswer> Answers { get; set; } = [];
}

/// <param name="RequestHash">The same key with another request is a mistake of the client.</param>
public sealed record PushAnswer(string Key, string RequestHash, int Status, string Body);

/// <param name="Kind">"received", "opened" or "converted".</param>
public sealed record PushEvent(string InstallationId, string Kind, string DeliveryId, string OccurredAt);

[JsonSerializable(typeof(PushRecords))]
[JsonSourceGenerationOptions(WriteIndented = true)]
internal sealed partial class PushRecordsFormat : JsonSerializerContext;
