using System.Globalization;

namespace Quorvel.Analytics;

/// <summary>Tells the event service everything, once it has started.</summary>
public sealed class SensorsAnalyticsWrapper : IAnalytics
{
    private const string LogTag = $"[Sensors.{nameof(SensorsAnalyticsWrapper)}]", dateTimeFormat = "yyyy-MM-dd HH:mm:ss.fff";

    private static SensorsAnalyticsWrapper? instance;

    public static SensorsAnalyticsWrapper Instance => instance ??= new SensorsAnalyticsWrapper();

    /// <summary>The player whom all that follows belongs to. Before the service has started, the last one counts.</summary>
    public static void Login(string loginId)
    {
        if (SensorsInit.IsSensorsInited)
            DeviceEventAnalytics.Login(loginId);
        else
            SensorsInit.LoginId = loginId;
    }

    public static void Logout() => DeviceEventAnalytics.Logout();

    public static bool IsSensorInit() => SensorsInit.IsSensorsInited;

    public bool IsSupported() => true;

    public bool IsUserIdSupported() => false;

    public bool IsEventSupported(EEvent eventKey) => true;

    public bool IsPropertySupported(EProperty property) => true;

    /// <summary>The service learns the player by <see cref="Login"/>.</summary>
    public void SetUserId(string userId) { }

    public void UpdateUserProfile(EProperty propertyName, object? propertyValue) => UpdateUserProfiles(new() { [propertyName] = propertyValue });

    public void UpdateUserProfiles(Dictionary<EProperty, object?> properties)
    {
        if (properties.Count == 0)
            return;
        var values = Named(properties);
        Queue(() => DeviceEventAnalytics.ProfileSet(values));
    }

    public void TrackEvent(EEvent eventKey) => TrackEvent(eventKey, parameters: null, specialParam: null);

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue) => TrackEvent(eventKey, paramName, paramValue, null);

    public void TrackEvent(EEvent eventKey, EField paramName, object? paramValue, object? specialParam) =>
        TrackEvent(eventKey, new Dictionary<EField, object?> { [paramName] = paramValue }, specialParam);

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters) => TrackEvent(eventKey, parameters, null);

    public void TrackEvent(EEvent eventKey, Dictionary<EField, object?>? parameters, object? specialParam)
    {
        var values = Named(parameters ?? []);
        Queue(() => DeviceEventAnalytics.Track(eventKey.ToString(), values));
    }

    private static void Queue(Action call) => AnalyticsMono.DoAnalytics(LogTag, IsSensorInit, call);

    /// <summary>As the service takes it: names, and times as text.</summary>
    private static Dictionary<string, object?> Named<TKey>(Dictionary<TKey, object?> values) where TKey : struct, Enum
    {
        var named = new Dictionary<string, object?>(values.Count);
        foreach (var (key, value) in values)
            named[key.ToString()] = value is DateTime time ? time.ToString(dateTimeFormat, CultureInfo.InvariantCulture) : value;
        return named;
    }
}
