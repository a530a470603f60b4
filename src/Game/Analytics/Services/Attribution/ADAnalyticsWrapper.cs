/*
 * Turns the arguments of each call into named parameters for DeviceAttribution. The catalogue
 * methods inherited from AnalyticsWithoutCatalogue do nothing, although the service answers that
 * it supports them, so only the methods declared here send anything.
 */
using Quorvel.Purchasing;

namespace Quorvel.Analytics;

/// <summary>Sends the attribution service its events, at once.</summary>
public sealed class ADAnalyticsWrapper() : AnalyticsWithoutCatalogue(supports: true)
{
    private static ADAnalyticsWrapper? instance;

    public static ADAnalyticsWrapper Instance => instance ??= new ADAnalyticsWrapper();

    public void TrackEvent(string eventToken) => DeviceAttribution.TrackEvent(eventToken);

    public void TrackEvent(string eventToken, double amount, string currency, string? transactionId)
    {
        // Without an id the parameter is left out, not sent empty.
        if (string.IsNullOrEmpty(transactionId))
            DeviceAttribution.TrackEvent(eventToken, new("revenue", amount), new("currency", currency));
        else
            DeviceAttribution.TrackEvent(eventToken, new("revenue", amount), new("currency", currency), new("transactionId", transactionId));
    }

    /// <summary>
    /// A null dictionary sends the token alone; a null value goes as empty text.
    /// </summary>
    public void TrackEvent(string eventToken, Dictionary<string, string?>? callbackParameters) =>
        DeviceAttribution.TrackEvent(eventToken, [.. (callbackParameters ?? []).Select(static each => new KeyValuePair<string, object?>(each.Key, each.Value ?? ""))]);

    /// <summary>
    /// The revenue goes out unconverted and labelled USD, so adInfo has to hold it in that
    /// currency.
    /// </summary>
    public void TrackAdRevenueEvent(string adUnitId, AdvertInfo adInfo) => DeviceAttribution.TrackAdRevenue(
        "applovin_max_sdk", new("revenue", adInfo.Revenue), new("currency", "USD"),
        new("network", adInfo.NetworkName), new("unit", adInfo.AdUnitIdentifier), new("placement", adInfo.Placement));
}
