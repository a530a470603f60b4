namespace Quorvel.Analytics;

/// <summary>Which advert brought the player. What isn't known is null.</summary>
public sealed record Attribution(string? Network = null, string? Campaign = null, string? Adgroup = null, string? Creative = null, string? TrackerName = null);

/// <summary>Hears of everything that the attribution service does. Main thread.</summary>
public interface IAttributionListener
{
    void OnAttributionChangedCallBack(Attribution? attribution);

    void OnSessionSuccessCallback(string message);

    void OnSessionFailureCallback(string message);

    void OnEventSuccessCallback(string message);

    void OnEventFailureCallback(string message);

    void OnDeferredDeeplinkCallback(string link);
}

/// <summary>Stands where the client of the attribution service would: to it every player has come by themselves, without an advert.</summary>
internal static class DeviceAttribution
{
    private const string Service = "attribution";

    private static readonly Attribution Organic = new("Organic");

    private static IAttributionListener? listener;

    static DeviceAttribution() => SimpleSingletons.Add(static () => (listener, Current) = (null, Organic));

    /// <summary>For developers: another campaign.</summary>
    public static Attribution Current { get; set; } = Organic;

    public static void Start(string appToken, IAttributionListener answers)
    {
        listener = answers;
        ServiceJournal.Write(Service, "start");
        MainThread.Post(static () => listener?.OnSessionSuccessCallback("Session tracked"));
    }

    public static void GetAttribution(Action<Attribution?> callback) => MainThread.Post(() => callback(Current));

    /// <param name="values">Revenue or what else belongs to it.</param>
    public static void TrackEvent(string token, params KeyValuePair<string, object?>[] values)
    {
        ServiceJournal.Write(Service, "event", token, values);
        MainThread.Post(static () => listener?.OnEventSuccessCallback("Event tracked"));
    }

    public static void TrackAdRevenue(string source, params KeyValuePair<string, object?>[] values) => ServiceJournal.Write(Service, "adRevenue", source, values);
}
