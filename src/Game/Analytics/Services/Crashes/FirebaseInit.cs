using System.Collections;
using System.Globalization;

namespace Quorvel.Analytics;

/// <summary>Starts the service for app analytics and crash reports, and lets the attribution service know the player by its id.</summary>
public sealed class FirebaseInit : Component
{
    private const string LogTag = "[FirebaseInit]";

    private static FirebaseInit? inst;
    private static bool _adjustFirebaseInitEventSent;
    private static int _currentUserId;
    private static string _firebaseAppInstanceId = "";

    static FirebaseInit() => SimpleSingletons.Add(static () =>
    {
        (inst, IsFirebaseReady) = (null, false);
        Forget();
    });

    public static bool IsFirebaseReady { get; private set; }

    /// <summary>After each login.</summary>
    public static void SetCurrentUserId(int userId)
    {
        (_adjustFirebaseInitEventSent, _currentUserId) = (false, userId);
        TryReportAdjustFirebaseInit();
    }

    /// <summary>Once for each login, as soon as both ids are known.</summary>
    public static void TryReportAdjustFirebaseInit()
    {
        if (_firebaseAppInstanceId.Length == 0 || _currentUserId <= 0 || _adjustFirebaseInitEventSent)
            return;
        _adjustFirebaseInitEventSent = true;
        AnalyticsUtility.AdjustFirebaseInit(_firebaseAppInstanceId, _currentUserId.ToString(CultureInfo.InvariantCulture));
        LogUtil.Information(LogTag + " Adjust Firebase init event sent (instance id + server user id ready)");
    }

    protected override void OnCreate()
    {
        LogUtil.Information(LogTag + " Enter Awake FirebaseInit");
        if (inst.Alive())
        {
            Object.Destroy();
            return;
        }
        inst = this;
        Forget();
        Object.KeepAcrossScenes();
    }

    protected override void OnStart() => StartRoutine(Init());

    private static void Forget() => (_adjustFirebaseInitEventSent, _currentUserId, _firebaseAppInstanceId) = (false, 0, "");

    private IEnumerator Init()
    {
        var check = DeviceAppAnalytics.CheckAndFixDependenciesAsync();
        yield return Wait.For(check);
        if (check.IsCanceled)
            LogUtil.Error(LogTag + " CheckAndFixDependenciesAsync was canceled");
        else if (check.IsFaulted)
            LogUtil.Error($"{LogTag} CheckAndFixDependenciesAsync failed: {check.Exception}");
        else if (Outcome(check) is var status and not DeviceAppAnalytics.Available)
            LogUtil.Error($"{LogTag} Could not resolve all Firebase dependencies: {status}");
        else
        {
            DeviceAppAnalytics.Start();
            IsFirebaseReady = true;
            LogUtil.Information($"{LogTag} Firebase must be READY here! ReadyStatus: {IsFirebaseReady}");
            CrashlyticsUtility.SetDeviceId();
            CrashlyticsUtility.SetGameMode();
            CrashlyticsUtility.SetInstallerPackageName();
            yield return FetchAppInstanceId();
        }
    }

    private static IEnumerator FetchAppInstanceId()
    {
        var request = DeviceAppAnalytics.GetAnalyticsInstanceIdAsync();
        yield return Wait.For(request);
        if (request.IsCanceled)
            yield break;
        if (request.IsFaulted)
            LogUtil.Error($"{LogTag} GetAnalyticsInstanceIdAsync failed: {request.Exception}");
        else if (Outcome(request) is { Length: > 0 } id)
        {
            _firebaseAppInstanceId = id;
            TryReportAdjustFirebaseInit();
        }
        else
            LogUtil.Error(LogTag + " GetAnalyticsInstanceIdAsync returned empty id; skip Adjust Firebase init event");
    }

    /// <summary>Of a task that has ended.</summary>
    private static string Outcome(Task<string> task) => task.GetAwaiter().GetResult();
}

/// <summary>The ids that a second crash reporter would start with.</summary>
public sealed class BuglyInit : Component
{
    [Field] public string iosAPPID = "", androidAPPID = "";
}
