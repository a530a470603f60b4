namespace Quorvel.Analytics;

/// <summary>The app-analytics service hears of three things only.</summary>
public sealed class ZEVAnalyticsWrapper() : AnalyticsWithoutCatalogue(supports: false)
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

    private static void Queue(Action call) => AnalyticsMono.DoAnalytics(LogTag, static () => FirebaseInit.IsFirebaseReady, call);
}
