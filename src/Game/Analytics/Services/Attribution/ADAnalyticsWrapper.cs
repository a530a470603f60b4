using Quorvel.Purchasing;

namespace Quorvel.Analytics;

/// <summary>Sends the attribution service its events, at once. It takes no part in the events of the catalogue.</summary>
public sealed class ADAnalyticsWrapper : IAnalytics
{
    private static ADAnalyticsWrapper? instance;

    public static ADAnalyticsWrapper Instance => instance ??= new ADAnalyticsWrapper();

    public void TrackEvent(string eventToken) => DeviceAttribution.TrackEvent(eventToken);

    public void TrackEvent(string eventToken, double amount, string currency, string? transactionId)
    {
        if (string.IsNullOrEmpty(transactionId))
            DeviceAttribution.TrackEvent(eventToken, new("revenue", amount), new("currency", currency));
        else
            DeviceAttribution.TrackEvent(eventToken, new("revenue", amount), new("currency", currency), new("transactionId", transactionId));
    }

    public void TrackEvent(string eventToken, Dictionary<string, string?>? callbackParameters) =>
        DeviceAttribution.TrackEvent(eventToken, [.. (callbackParameters ?? []).Select(static each => new KeyValuePair<string, object?>(each.Key, each.Value ?? ""))]);

    public void TrackAdRevenueEvent(string adUnitId, AdvertInfo adInfo) => DeviceAttribution.TrackAdRevenue(
        "applovin_max_sdk", new("revenue", adInfo.Revenue), new("currency", "USD"), new("network", adInfo.NetworkName), new("unit", adInfo.AdUnitIdentifier), new("placement", adInfo.Placement));

    public bool IsSupported() => true;

    public bool IsUserIdSupported() => true;

    public bool IsEventSupported(EEvent eventKey) => true;

    public bool IsPropertySupported(EProperty property) => true;

    public void SetUserId(string userId) { }

    public void UpdateUserProfile(EProperty propertyName, object? propertyValue) { }

    public void UpdateUserProfiles(Dictionary<EProperty, object?> properties) { }

    public void TrackEvent(EEvent eventKey) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam) { }
}
