namespace Quorvel.Analytics;

/// <summary>Starts the service that receives all events and the players' profiles.</summary>
public sealed class SensorsInit : Component
{
    private const string LogTag = "[SensorsInit]";

    private static SensorsInit? inst;

    /// <summary>Where the service collects.</summary>
    [Field] private string host = "localhost", project = "fablet";

    static SensorsInit() => SimpleSingletons.Add(static () => (inst, IsSensorsInited, LoginId) = (null, false, null));

    /// <summary>The service takes calls.</summary>
    public static bool IsSensorsInited { get; private set; }

    /// <summary>The player who logged in before the service had started.</summary>
    public static string? LoginId { get; internal set; }

    private string SERVER_URL => $"https://{host}:8007/sa?project={project}";

    protected override void OnCreate()
    {
        if (inst.Alive())
        {
            Object.Destroy();
            return;
        }
        inst = this;
        Object.KeepAcrossScenes();
        LogUtil.Information($"{LogTag} SDK Version: {DeviceEventAnalytics.Version}");
        DeviceEventAnalytics.Start(SERVER_URL);
        IsSensorsInited = true;
        DeviceEventAnalytics.Identify("Fablet_" + AnalyticsData.DeviceId);
        if (!string.IsNullOrEmpty(LoginId))
            SensorsAnalyticsWrapper.Login(LoginId);
    }
}
