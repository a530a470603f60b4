namespace Quorvel.Analytics;

/// <summary>Stands where the client of the event service would.</summary>
internal static class DeviceEventAnalytics
{
    private const string Service = "events";

    public static string Version => "device";

    public static void Start(string address) => ServiceJournal.Write(Service, "start", values: [new("address", address)]);

    public static void Identify(string id) => ServiceJournal.Write(Service, "identify", values: [new("id", id)]);

    public static void Login(string id) => ServiceJournal.Write(Service, "login", values: [new("id", id)]);

    public static void Logout() => ServiceJournal.Write(Service, "logout");

    public static void Track(string name, Dictionary<string, object?> values) => ServiceJournal.Write(Service, "track", name, values);

    /// <summary>Replaces what was known.</summary>
    public static void ProfileSet(Dictionary<string, object?> values) => ServiceJournal.Write(Service, "profile", values: values);
}
