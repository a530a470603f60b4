/*
 * Passes user ids, profile changes and events on to each registered service in turn, in the order
 * of registration and within the caller's own call. The list of services fills itself when it is
 * first read, so the first report needs no start-up call before it. Adjust events take another
 * way: they bypass the list and go straight to ADAnalyticsWrapper. BuildEventLog only makes text
 * and sends nothing.
 */
using System.Globalization;
using System.Text;

namespace Quorvel.Analytics;

/// <summary>Hands each report to all services.</summary>
public static class AnalyticsHelper
{
    private const string LogTag = $"[{nameof(AnalyticsHelper)}]";

    private static readonly List<IAnalytics> analyticsList = new(4);

    /// <summary>
    /// Once this Clear has run, the next read of AnalyticsList registers the services anew.
    /// </summary>
    static AnalyticsHelper() => SimpleSingletons.Add(analyticsList.Clear);

    public static List<IAnalytics> AnalyticsList
    {
        get
        {
            // RegisterAnalytics writes to the field: through this property it would enter the
            // getter again while the count is still 0, without end.
            if (analyticsList.Count == 0)
            {
                RegisterAnalytics(ZEVAnalyticsWrapper.Instance);
                RegisterAnalytics(SensorsAnalyticsWrapper.Instance);
            }
            return analyticsList;
        }
    }

    public static void RegisterAnalytics(IAnalytics analytics) => analyticsList.Add(analytics);

    public static void SetUserId(string userId)
    {
        foreach (var sink in AnalyticsList)
            sink.SetUserId(userId);
    }

    public static void UpdateUserProfile(EProperty propertyName, object? propertyValue)
    {
        // The one call that asks first; the others leave it to each service to pass over what it
        // doesn't support.
        foreach (var sink in AnalyticsList)
            if (sink.IsPropertySupported(propertyName))
                sink.UpdateUserProfile(propertyName, propertyValue);
    }

    public static void UpdateUserProfiles(Dictionary<EProperty, object?> properties)
    {
        foreach (var sink in AnalyticsList)
            sink.UpdateUserProfiles(properties);
    }

    public static void TrackEvent(EEvent eventKey)
    {
        foreach (var sink in AnalyticsList)
            sink.TrackEvent(eventKey);
    }

    public static void TrackEvent(EEvent eventKey, EField paramName, object? paramValue)
    {
        foreach (var sink in AnalyticsList)
            sink.TrackEvent(eventKey, paramName, paramValue);
    }

    public static void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam)
    {
        foreach (var sink in AnalyticsList)
            sink.TrackEvent(eventKey, paramName, paramValue, specialParam);
    }

    public static void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters)
    {
        foreach (var sink in AnalyticsList)
            sink.TrackEvent(eventKey, parameters);
    }

    public static void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam)
    {
        foreach (var sink in AnalyticsList)
            sink.TrackEvent(eventKey, parameters, specialParam);
    }

    /// <param name="amount">Without an amount and a currency the event is no revenue, and goes as a plain one.</param>
    public static void TrackAdjustEvent(string eventToken, double amount, string? currency, string? transactionId)
    {
        // 4.99 with "USD" goes as revenue; 0 with "USD", or 4.99 without a currency, sends the
        // token alone, and the transaction id is dropped too.
        if (amount != 0 && currency is not null)
            ADAnalyticsWrapper.Instance.TrackEvent(eventToken, amount, currency, transactionId);
        else
            ADAnalyticsWrapper.Instance.TrackEvent(eventToken);
    }

    public static void TrackAdjustEvent(string eventToken, Dictionary<string, string?> callbackParameters) =>
        ADAnalyticsWrapper.Instance.TrackEvent(eventToken, callbackParameters);

    /// <summary>An event as people read it.</summary>
    public static string BuildEventLog(EEvent eventKey, Dictionary<EField, object?>? parameters)
    {
        var text = new StringBuilder($"{LogTag} {eventKey}");
        // Null parameters leave the heading alone. The invariant culture keeps 1.5 from being
        // written as 1,5 where the device's language would do so.
        foreach (var (field, value) in parameters ?? [])
            text.Append('\n').Append(field).Append(": ").Append(Convert.ToString(value ?? "null", CultureInfo.InvariantCulture));
        return text.ToString();
    }
}
