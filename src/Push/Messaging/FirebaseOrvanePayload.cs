using System.Collections.ObjectModel;
using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>A message as it came from the service, unchecked.</summary>
public sealed class FirebaseOrvaneMessage(
    string? messageId, string? title, string? body, IEnumerable<KeyValuePair<string, string>>? data, bool notificationOpened, bool isForeground)
{
    public string? MessageId { get; } = messageId;

    public string? Title { get; } = title;

    public string? Body { get; } = body;

    public IReadOnlyDictionary<string, string> Data { get; } =
        new ReadOnlyDictionary<string, string>(new Dictionary<string, string>(data ?? [], StringComparer.Ordinal));

    /// <summary>The user has tapped its notification.</summary>
    public bool NotificationOpened { get; } = notificationOpened;

    public bool IsForeground { get; } = isForeground;
}

/// <summary>Reads what the push server puts into a message. One that breaks any rule is refused whole.</summary>
internal static class FirebaseOrvanePayload
{
    private const string ReservedPrefix = "bcn_";
    private const int MaximumPairs = 128;
    private const int MaximumKeyLength = 256;
    private const int MaximumTitleLength = 4096;
    private const int MaximumBodyLength = 16_384;
    private const int MaximumDataLength = 65_536;
    private const int MaximumEnvelopeValueLength = 16_384;
    private const int MaximumIdLength = 512;
    private const int MaximumLinkLength = 4096;

    private static readonly string[] TextMembers = ["deliveryId", "campaignId", "title", "body", "deepLink"];

    public static bool TryNormalize(FirebaseOrvaneMessage message, [NotNullWhen(true)] out PushMessage? normalized)
    {
        normalized = null;
        if (!IsWithinLimits(message))
            return false;
        Dictionary<string, object?>? envelope = null;
        if (Data(message, "bcn_payload") is { } text && !string.IsNullOrWhiteSpace(text)
            && (!FirebaseOrvaneJson.TryParseObject(text, out envelope) || !IsEnvelope(envelope)))
            return false;

        var data = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (key, value) in FirebaseOrvaneJson.GetObject(envelope, "data") ?? [])
            data[key] = (string)value!;
        foreach (var (key, value) in message.Data)
            if (!key.StartsWith(ReservedPrefix, StringComparison.Ordinal))
                data[key] = value;

        var deliveryId = Either("deliveryId", Data(message, "bcn_delivery_id"));
        var campaignId = Either("campaignId", Data(message, "bcn_campaign_id"));
        var deepLink = Either("deepLink", Data(message, "bcn_deep_link"));
        if (deliveryId?.Length > MaximumIdLength || campaignId?.Length > MaximumIdLength || deepLink?.Length > MaximumLinkLength)
            return false;
        normalized = new PushMessage(deliveryId, campaignId, Either("title", message.Title), Either("body", message.Body), deepLink, data);
        return true;

        string? Either(string member, string? fallback) =>
            FirebaseOrvaneJson.GetString(envelope, member) is { } own && !string.IsNullOrWhiteSpace(own) ? own : fallback;
    }

    private static bool IsWithinLimits(FirebaseOrvaneMessage message)
    {
        if (message.Data.Count > MaximumPairs || message.Title?.Length > MaximumTitleLength || message.Body?.Length > MaximumBodyLength)
            return false;
        var length = 0;
        foreach (var (key, value) in message.Data)
        {
            if (value is null || key.Length > MaximumKeyLength || value.Length > MaximumDataLength)
                return false;
            length += key.Length + value.Length;
            if (length > MaximumDataLength)
                return false;
        }
        return true;
    }

    private static bool IsEnvelope(Dictionary<string, object?> envelope)
    {
        if (TextMembers.Any(member => envelope.GetValueOrDefault(member) is not (null or string)))
            return false;
        if (envelope.GetValueOrDefault("providerId") is string provider && provider != FirebaseOrvanePushProviderDescriptor.ProviderIdValue)
            return false;
        return !envelope.TryGetValue("data", out var data)
            || (data is Dictionary<string, object?> pairs && pairs.Count <= MaximumPairs && pairs.All(pair =>
                pair.Key.Length <= MaximumKeyLength && pair.Value is string { Length: <= MaximumEnvelopeValueLength }));
    }

    /// <summary>The same for every delivery of the same message.</summary>
    public static string EventId(FirebaseOrvaneMessage message, PushMessage normalized)
    {
        var key = !string.IsNullOrWhiteSpace(normalized.DeliveryId) ? normalized.DeliveryId
            : !string.IsNullOrWhiteSpace(message.MessageId) ? message.MessageId
            : Guid.NewGuid().ToString("N");
        return $"fcm:{(message.NotificationOpened ? "opened" : "received")}:{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)))}";
    }

    public static string? Data(FirebaseOrvaneMessage message, string key) => message.Data.GetValueOrDefault(key);
}
