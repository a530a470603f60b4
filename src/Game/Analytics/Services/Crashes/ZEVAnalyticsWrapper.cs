namespace Quorvel.Analytics;

/// <summary>The app-analytics service hears of three things only; the events of the catalogue are not for it.</summary>
public sealed class ZEVAnalyticsWrapper : IAnalytics
{
    private const string LogTag = $"[Firebase.{nameof(ZEVAnalyticsWrapper)}]";
    private const string EventAppOpen = "app_open", EventFirstChapter = "FirstChapter", EventRevenue = "recharge_revenue";

    /// <summary>Cents. Smaller purchases are not told.</summary>
    private const int SmallPrice = 900;

    private static ZEVAnalyticsWrapper? instance;

    public static ZEVAnalyticsWrapper Instance => instance ??= new ZEVAnalyticsWrapper();

    public void AppOpen() => Queue(static () => DeviceAppAnalytics.LogEvent(EventAppOpen));

    public void FinishFirstChapter() => Queue(static () => DeviceAppAnalytics.LogEvent(EventFirstChapter));

    /// <param name="price">Cents.</param>
    public void TrackRevenue(string currencySymbol, int price)
    {
        if (price > SmallPrice)
            Queue(() => DeviceAppAnalytics.LogEvent(EventRevenue, new("currency", currencySymbol), new("price", price)));
    }

    public bool IsSupported() => true;

    public bool IsUserIdSupported() => false;

    public bool IsEventSupported(EEvent eventKey) => false;

    public bool IsPropertySupported(EProperty property) => false;

    public void SetUserId(string userId) { }

    public void UpdateUserProfile(EProperty propertyName, object? propertyValue) { }

    public void UpdateUserProfiles(Dictionary<EProperty, object?> properties) { }

    public void TrackEvent(EEvent eventKey) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue) { }

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters) { }

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam) { }

    private static void Queue(Action call) => AnalyticsMono.DoAnalytics(LogTag, static () => FirebaseInit.IsFirebaseReady, call);
}
