using System.Collections;
using Quorvel;
using Quorvel.Assets;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

/// <summary>How a call to the game server failed.</summary>
public enum EErrorType
{
    /// <summary>The server refused, or its answer could not be read.</summary>
    Unknown,

    /// <summary>An HTTP error.</summary>
    Http,

    /// <summary>No connection, or none in time.</summary>
    Network,
}

/// <summary>
/// The way to the game server. Every call ends with exactly one of its callbacks, on the main thread in a later frame. The named calls only
/// say what is sent and who hears the answer: <see cref="Call{T}"/> does the rest.
/// </summary>
public sealed partial class RequestManager : Singleton<RequestManager>
{
    public const int DEFAULT_TIMEOUT = 18, DEFAULT_RETRY_TIMES = 0;
    public const int PURCHASE_TIMEOUT = 20, PURCHASE_RETRY_TIMES = 3;
    public const int UPDATE_ITEM_TIMEOUT = 30, UPDATE_ITEM_TIMES = 3;
    public const int STORY_COST_DIAMOND_TIMEOUT = 30, LOGIN_TIMEOUT = 30;
    public const int FEEDBACK_PREPARE_UPLOAD_RETRY_TIMES = 3, FEEDBACK_SEND_RETRY_TIMES = 3;
    public const int FEEDBACK_IMAGE_UPLOAD_TIMEOUT = 120, FEEDBACK_IMAGE_UPLOAD_RETRY_TIMES = 5;
    public const long FEEDBACK_IMAGE_UPLOAD_MAX_BYTES = 8 << 20;

    private const string ApplicationId = "fablet";

    private static CommonRequestModel commonRequestData = new();

    private readonly Dictionary<string, HttpRequest> requests = [];
    private readonly List<HttpRequest> turns = [];
    private UIPopCommonWarningMin? warning;

    static RequestManager() => SimpleSingletons.Add(ForgetSession);

    /// <summary>The session was lost and the player is being asked to log in again: nothing may cover this question.</summary>
    public static bool InSessionFailedProcessing { get; set; }

    /// <summary>The player has logged in: calls in his name have a meaning.</summary>
    public static bool HasSession => !string.IsNullOrEmpty(commonRequestData.Token);

    /// <summary>Where the game server is. Null until the start-up has learnt it.</summary>
    public static GameServerInfoModel? GameServerInfo { get; set; }

    /// <summary>Null while the game's own server starts.</summary>
    private static string? ServerUrl => GameServerInfo is { } info ? info.Url ?? "" : GameServerAddress.Current;

    private static bool ServerSSLVerify => GameServerInfo?.SSLVerify ?? false;

    private static string? ServerPublicKey => GameServerInfo?.SSLCertPublicKey;

    /// <summary>Calls that have no outcome yet.</summary>
    internal int PendingCount => requests.Count;

    /// <summary>An answer is on its way. Calls that pause before their next try don't count.</summary>
    internal bool IsExchanging => requests.Values.Any(static request => request.IsExchanging);

    /// <summary>Who asks, from which device and version: the same for all calls of the run.</summary>
    public void Init()
    {
        if (!Server.Models.Data.Version.FromString(Build.VersionStr, out var version))
            LogUtil.Error($"[RequestManager] \"{Build.VersionStr}\" is no version of three numbers; the server sees {version}.");
        commonRequestData.AppVersion = version;
        commonRequestData.ResVersion = AssetBundleLoader.ResVersion;
        commonRequestData.ApplicationId = ApplicationId;
        commonRequestData.VersionCode = Build.VersionCode;
        commonRequestData.VersionString = Build.Version;
        commonRequestData.Channel = EChannel.GooglePlay;
        commonRequestData.CountryCode = PlatformUtil.GetCountryCode();
        commonRequestData.Device = new DeviceInfo
        {
            Platform = EPlatform.Android,
            OSVersion = DeviceUtil.OSVersion,
            Model = DeviceUtil.DeviceModel,
            DeviceId = DeviceUtil.DeviceId,
            FixedDeviceId = DeviceUtil.FixedDeviceId,
        };
    }

    /// <summary>Every later request carries this pairing.</summary>
    public void UpdateCommonPairing(EPairing pairing) => commonRequestData.Pairing = pairing;

    public RequestModel GetRequestModel() => new() { CommonData = commonRequestData, UserId = PlayerDataManager.Instance.UserId };

    public IEnumerator DoRequest(HttpRequestConfigure requestConfig,
        Action<ResponseModelBase?>? onSuccess, Action<EErrorType, ResponseModel?, string?>? onFailed) =>
        Run(requestConfig, onSuccess, onFailed, static request => request.SendRequest());

    public IEnumerator DoEndlessRequest(HttpRequestConfigure requestConfig,
        Action<ResponseModelBase?>? onSuccess, Action<EErrorType, ResponseModel?, string?>? onFailed) =>
        Run(requestConfig, onSuccess, onFailed, static request => request.SendEndlessRequest());

    /// <summary>All calls that have no outcome yet fail.</summary>
    public void ClearAllRequests()
    {
        foreach (var request in requests.Values.ToList())
            request.Abort();
        requests.Clear();
    }

    /// <summary>Frees the screen, and warns the player when there was no connection.</summary>
    public static void NetworkErrorWarning(EErrorType errorType)
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        WarnOfNetwork(errorType);
    }

    /// <summary>Once for all calls that fail together.</summary>
    private static void WarnOfNetwork(EErrorType errorType)
    {
        if (errorType == EErrorType.Unknown || Instance.warning.Alive())
            return;
        Instance.warning = UIPopCommonWarningMin.AboutNetwork();
        Instance.warning?.Open();
    }

    private IEnumerator Run(HttpRequestConfigure config,
        Action<ResponseModelBase?>? onSuccess, Action<EErrorType, ResponseModel?, string?>? onFailed, Func<HttpRequest, IEnumerator> send)
    {
        var request = HttpRequest.MakeRequest(config);
        requests[request.ID] = request;
        (request.SuccessCallback, request.FailedCallback) = (onSuccess, onFailed);
        if (request.InTurn)
            turns.Add(request);
        try
        {
            while (request.InTurn && turns[0] != request)
                yield return null;
            yield return send(request);
        }
        finally
        {
            requests.Remove(request.ID);
            turns.Remove(request);
            request.Dispose();
        }
    }

    /// <summary>The server no longer knows who this is. Everything else that was asked for fails, and the player logs in again.</summary>
    private void OnSessionFailed()
    {
        ClearAllRequests();
        InSessionFailedProcessing = true;
        UIPopSessionFailedWarning.OpenView()?.Open();
    }

    /// <summary>The next run begins without a token.</summary>
    private static void ForgetSession()
    {
        commonRequestData = new();
        GameServerInfo = null;
        InSessionFailedProcessing = false;
    }
}
