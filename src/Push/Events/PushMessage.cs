using System.Collections.ObjectModel;

namespace Tamberly.Beaconry.Core;

/// <summary>A push message as it was delivered.</summary>
public sealed class PushMessage
{
    public PushMessage(
        string? deliveryId, string? campaignId, string? title, string? body, string? deepLink,
        IEnumerable<KeyValuePair<string, string>>? data)
    {
        DeliveryId = deliveryId;
        CampaignId = campaignId;
        Title = title;
        Body = body;
        DeepLink = deepLink;
        var copy = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (key, value) in data ?? [])
            copy[key] = value;
        Data = new ReadOnlyDictionary<string, string>(copy);
    }

    /// <summary>The push server's id of this delivery. Only messages that have one are reported.</summary>
    public string? DeliveryId { get; }

    public string? CampaignId { get; }

    public string? Title { get; }

    public string? Body { get; }

    public string? DeepLink { get; }

    public IReadOnlyDictionary<string, string> Data { get; }
}
