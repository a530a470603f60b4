using System.Collections;
using System.Net.Security;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using MessagePack;
using Quorvel;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

public sealed partial class RequestManager
{
    /// <summary>How one call is sent.</summary>
    public sealed class HttpRequestConfigure
    {
        public required string Path;
        public required RequestModel Data;
        public bool UseGZip;

        /// <summary>Seconds for each attempt.</summary>
        public int Timeout;

        /// <summary>Attempts after the first when no answer comes.</summary>
        public int RetryTimes;

        /// <summary>Changes balances: such calls go one after the other, so that the latest answer has the latest balances.</summary>
        public bool InTurn;

        /// <summary>Codes about tokens concern this call only, not the session.</summary>
        public bool KeepsSession;

        /// <summary>For a call whose change is noted until the answer comes: the id of the note. Null for all others.</summary>
        public string? Id;
    }

    /// <summary>
    /// One call, from its first attempt to its one outcome. All attempts have the same id, so the server acts once. Packing, sending,
    /// unpacking and decoding happen on workers.
    /// </summary>
    public sealed class HttpRequest : IDisposable
    {
        /// <summary>A server that isn't ready after so many tries counts as one that can't be reached.</summary>
        private const int MaxResends = 10;

        private const float ResendPause = 3, LongestServerStart = 30;

        /// <summary>Attempts after the first, each time that the player asks for another try.</summary>
        private const int RetriesOnRequest = 3;

        /// <summary>Bytes of an answer, packed and unpacked.</summary>
        private const int MaxAnswerSize = 16 << 20, MaxUnpackedAnswerSize = 64 << 20;

        private const string Unreadable = "[RequestManager] ResponseModel Deserializing Error!", PlayerLeft = "The player has left";

        private static readonly (string Name, string Value)[] Headers =
        [
            ("Accept", "binary/octet-stream"), ("Accept-Encoding", "gzip"), ("Content-Type", "binary/octet-stream"),
            ("Accept-Custom", "text/msgpack"), ("Custom-Content-Type", "text/msgpack"), ("Custom-Content-Encoding", "msgzip"),
        ];

        private readonly RequestModel requestModel;
        private readonly string urlPath;
        private readonly bool gzip, keepsSession, isNoted;
        private OrvaneWebRequestWrapper? web;
        private string? url;
        private bool isAborted, isOver;

        /// <summary>This call has locked the screen itself, for another try.</summary>
        private bool hasLocked;

        private int resends;
        private string? sentToken;
        private Task<(ResponseModel? Answer, byte[]? Data, string? Text)>? exchange;

        private HttpRequest(HttpRequestConfigure config)
        {
            (urlPath, requestModel, gzip, keepsSession) = (config.Path, config.Data, config.UseGZip, config.KeepsSession);
            (Timeout, RetryTimes, InTurn) = (config.Timeout, config.RetryTimes, config.InTurn);
            isNoted = config.Id is not null;
            requestModel.RequestId = ID = config.Id ?? Guid.NewGuid().ToString();
        }

        public string ID { get; }

        public Action<ResponseModelBase?>? SuccessCallback { get; set; }

        /// <summary>Gets the answer, if there is one, and else a text for logs.</summary>
        public Action<EErrorType, ResponseModel?, string?>? FailedCallback { get; set; }

        public ResponseModel? ResponseModel { get; private set; }

        /// <summary>The latest body, unpacked.</summary>
        public byte[]? ResponseData { get; private set; }

        public string? ResponseText { get; private set; }

        public int Timeout { get; }

        public int RetryTimes { get; private set; }

        /// <summary>When no attempt is left the call doesn't fail: the player is asked for another one.</summary>
        public bool Endless { get; private set; }

        public bool InTurn { get; }

        internal bool IsExchanging => exchange is { IsCompleted: false };

        /// <summary>Another player has logged in since: to him this call and its answer mean nothing.</summary>
        private bool IsOfEarlierPlayer => requestModel.UserId != 0 && PlayerDataManager.Instance is { UserId: not 0 } player && player.UserId != requestModel.UserId;

        public static HttpRequestConfigure MakeRequestConfig(string path, RequestModel data, bool useGZip) =>
            MakeRequestConfig(path, data, useGZip, DEFAULT_TIMEOUT, DEFAULT_RETRY_TIMES);

        public static HttpRequestConfigure MakeRequestConfig(string path, RequestModel data, bool useGZip, int timeout, int retryTimes) =>
            new() { Path = path, Data = data, UseGZip = useGZip, Timeout = timeout, RetryTimes = retryTimes };

        public static HttpRequest MakeRequest(HttpRequestConfigure config) => new(config);

        public IEnumerator SendEndlessRequest()
        {
            Endless = true;
            return SendRequest();
        }

        /// <summary>Ends when the call has its outcome, or the player has been asked for another try.</summary>
        public IEnumerator SendRequest()
        {
            // The note must be on the disk before the server changes anything, or a game that ends meanwhile wouldn't know of the change.
            while (isNoted && LocalStorage.Written is null)
                yield return null;
            var noted = isNoted ? LocalStorage.Written! : Task.CompletedTask;
            while (!isOver)
            {
                // The game's own server may still be starting.
                for (var end = Time.RealNow + LongestServerStart; ServerUrl is null && !isAborted && Time.RealNow < end;)
                    yield return null;
                if (isAborted || ServerUrl is null)
                {
                    Fail(EErrorType.Network, null, isAborted ? "Request aborted" : "The game server doesn't start.");
                    yield break;
                }
                if (IsOfEarlierPlayer)
                {
                    Fail(EErrorType.Unknown, null, PlayerLeft);
                    yield break;
                }

                url ??= $"{ServerUrl}{urlPath}?id={ID}";
                var userId = PlayerDataManager.Instance.UserId;
                web?.Dispose();
                web = OrvaneWebRequestWrapper.Post(url, null);
                if (url.StartsWith("https://") && ServerSSLVerify)
                    web.certificateHandler = InternalCertificateHandler.CreateInstance(ServerPublicKey);
                foreach (var (name, value) in Headers)
                    web.SetRequestHeader(name, value);
                (web.timeout, web.limit) = (Timeout, MaxAnswerSize);
                if (Encode() is not { } body)
                {
                    Fail(EErrorType.Unknown, null, "Request Serializing Error!");
                    yield break;
                }
                LogUtil.Information($"[RequestManager] URL: {url}");
                exchange = Task.Run(async () =>
                {
                    await noted.ConfigureAwait(false);
                    return await Exchange(web, body, gzip).ConfigureAwait(false);
                });
                yield return exchange;

                if (web.isHttpError || web.isNetworkError || web.responseCode == 250)
                {
                    AnalyticsUtility.NetworkResponseReceive(urlPath, userId, ECode.None,
                        $"isNetworkError:{web.isNetworkError}, error:{web.error}, isHttpError:{web.isHttpError}, responseCode:{web.responseCode}");
                    LogUtil.Error($"[RequestManager] Request Error: {web.responseCode} - {web.error}");
                    if (RetryTimes-- > 0)
                        continue;
                    OnRequestFailed();
                    yield break;
                }

                LogUtil.Information("[RequestManager] Request OK. Checking Data!");
                (ResponseModel, ResponseData, ResponseText) = exchange.IsCompletedSuccessfully ? exchange.GetAwaiter().GetResult() : default;
                if (ResponseText is not null)
                    Succeed(null);
                else if (ResponseModel is null)
                {
                    Fail(EErrorType.Unknown, null, Unreadable);
                    AnalyticsUtility.NetworkResponseReceive(urlPath, userId, ECode.None, Unreadable);
                }
                else if (ResponseModel.ReturnCode == ECode.ServerNotReady && resends++ < MaxResends)
                    yield return Wait.RealSeconds(ResendPause);
                else if (IsAboutToken(ResponseModel.ReturnCode) && sentToken != requestModel.CommonData?.Token
                    && !IsOfEarlierPlayer && resends++ < MaxResends)
                    // The player has logged in anew meanwhile: only the old session was refused.
                    yield return null;
                else
                    End(ResponseModel, userId);
            }
        }

        /// <summary>A call that pauses before its next attempt doesn't make it any more.</summary>
        public void Abort()
        {
            isAborted = true;
            RetryTimes = 0;
            if (web is { isDone: false })
                web.Abort();
        }

        public EErrorType GetErrorType() => web switch
        {
            { isHttpError: true } => EErrorType.Http,
            { isNetworkError: true } => EErrorType.Network,
            _ => EErrorType.Unknown,
        };

        public void Dispose() => web?.Dispose();

        private static bool IsAboutToken(ECode code) => Enum.GetName(code)?.Contains("Token") == true;

        /// <summary>Main thread, since the records are the game's own and go on changing.</summary>
        private byte[]? Encode()
        {
            sentToken = requestModel.CommonData?.Token;
            try
            {
                return requestModel.GetRawBytes();
            }
            catch (MessagePackSerializationException fault)
            {
                LogUtil.Error($"[RequestManager] {urlPath} can't be sent: {fault.Message}");
                return null;
            }
        }

        private void End(ResponseModel answer, int userId)
        {
            if (IsOfEarlierPlayer)
            {
                Fail(EErrorType.Unknown, null, PlayerLeft);
                return;
            }
            if (answer.ReturnCode == ECode.OK)
            {
                if (!string.IsNullOrEmpty(answer.Token))
                    commonRequestData.Token = answer.Token;
                Succeed(answer.Data);
                return;
            }
            if (!keepsSession && IsAboutToken(answer.ReturnCode))
                Instance.OnSessionFailed();
            // Whoever called must hear of the end in any case, or would wait for ever.
            Fail(answer.ReturnCode == ECode.ServerNotReady ? EErrorType.Http : EErrorType.Unknown, answer, null);
            AnalyticsUtility.NetworkResponseReceive(urlPath, userId, answer.ReturnCode, answer.Error);
        }

        private void OnRequestFailed()
        {
            if (!Endless || isAborted)
            {
                Fail(GetErrorType(), null, $"[{web!.responseCode}] {web.error}");
                return;
            }
            var dialog = UIPopCommonWarningMin.AboutNetwork(
                "BTN_RETRY", contentId: "INTERNET_CONNECT_FAILED_CONTENT", titleId: "INTERNET_CONNECT_FAILED_TITLE");
            if (dialog is null)
            {
                GiveUp();
                return;
            }
            var isAnswered = false;
            dialog.RegisterButton(() =>
            {
                isAnswered = hasLocked = true;
                TamberEventManager.Raise(FullScreenLock.LockEvent);
                RetryTimes = RetriesOnRequest;
                Instance.StartRoutine(SendRequest());
            }, null);
            dialog.Open();
            TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            Instance.StartRoutine(WaitForAnswer());

            // The question goes with its scene, and whoever called would wait for ever.
            IEnumerator WaitForAnswer()
            {
                while (dialog.Alive())
                    yield return null;
                if (!isAnswered)
                    GiveUp();
            }

            void GiveUp() => Fail(GetErrorType(), null, "Nobody has asked for another try.");
        }

        /// <summary>Not every caller has locked the screen, and so not every one frees it.</summary>
        private void Unlock()
        {
            if (hasLocked)
                TamberEventManager.Raise(FullScreenLock.UnlockEvent);
            hasLocked = false;
        }

        private void Succeed(ResponseModelBase? reply)
        {
            if (isOver)
                return;
            isOver = true;
            Unlock();
            SuccessCallback?.Invoke(reply);
        }

        private void Fail(EErrorType kind, ResponseModel? answer, string? text)
        {
            if (isOver)
                return;
            isOver = true;
            Unlock();
            FailedCallback?.Invoke(kind, answer, text);
        }

        /// <summary>All null when the answer can't be read.</summary>
        private static async Task<(ResponseModel? Answer, byte[]? Data, string? Text)> Exchange(OrvaneWebRequestWrapper web, byte[] body, bool gzip)
        {
            web.uploadHandler = gzip ? ZipUtil.GZipCompress(body) : body;
            await web.SendWebRequest().ConfigureAwait(false);
            if (web.error is not null)
                return default;
            try
            {
                var data = web.downloadHandler.data;
                if (web.GetResponseHeader("Custom-Content-Encoding")?.Contains("msgzip") == true)
                    data = ZipUtil.GZipDecompress(data, MaxUnpackedAnswerSize);
                var type = web.GetResponseHeader("Custom-Content-Type") ?? "";
                if (type.Contains("text/msgpack"))
                    return (MessagePackSerializer.Deserialize<ResponseModel?>(data, MessagePackInitialize.Options), data, null);
                return type.Contains("text/plain") ? (null, data, Encoding.UTF8.GetString(data)) : default;
            }
            catch (Exception fault) when (fault is MessagePackSerializationException or InvalidDataException or IOException)
            {
                return default;
            }
        }
    }

    /// <summary>Accepts only the certificate whose key the server's address came with. Without a key the system decides.</summary>
    private static class InternalCertificateHandler
    {
        private static (string? Key, CertificateHandler Check)? latest;

        /// <summary>The same one for all calls with this key: they share their connections, which are only checked when they open.</summary>
        public static CertificateHandler CreateInstance(string? key)
        {
            if (latest is { } known && known.Key == key)
                return known.Check;
            CertificateHandler check = (certificate, errors) => ValidateCertificate(key, certificate, errors);
            latest = (key, check);
            return check;
        }

        private static bool ValidateCertificate(string? key, X509Certificate2 certificate, SslPolicyErrors errors) =>
            string.IsNullOrEmpty(key) ? errors == SslPolicyErrors.None : certificate.GetPublicKeyString() == key;
    }
}
