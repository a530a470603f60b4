/*
 * Gets a player's feedback to the server together with pictures and packaged logs.
 * RequestPrepareUpload fetches the token for the first file, CreateFeedbackLogPackages builds the
 * log packages, UploadFeedbackImages posts pictures and logs one at a time, and SendFeedback or
 * SendFeedbackV2 then sends the text with the addresses that the upload gathered. The token passes
 * from each answer to the next file, so the uploads can't run side by side. Packages stay with
 * whoever received them until DisposeFeedbackLogPackages is called.
 */
using System.Collections;
using Quorvel;
using Quorvel.FeedbackSystem;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Server;

public enum FeedbackType
{
    /// <summary>
    /// The name itself is sent as the topic, here "Default", so renaming a member changes what the
    /// server receives.
    /// </summary>
    Default,
}

// Letters to the makers, with files. These calls also go out when nobody could log in.
public sealed partial class RequestManager
{
    /// <summary>What a phone of today would say.</summary>
    private const int PlatformLevel = 35;

    /// <param name="onSuccess">Gets the ticket for the first file.</param>
    public void RequestPrepareUpload(Action<RpPrepareUploadModel>? onSuccess, Action? onFailed) => Call<RpPrepareUploadModel>(new RqPrepareUploadModel(), reply =>
    {
        // An answer without a token counts as a failure, since no upload could start from it.
        if (string.IsNullOrWhiteSpace(reply.Token))
        {
            LogUtil.Error("[RequestManager] PrepareUpload response is empty.");
            onFailed?.Invoke();
        }
        else
            onSuccess?.Invoke(reply);
    }, Warned(onFailed), retries: FEEDBACK_PREPARE_UPLOAD_RETRY_TIMES);

    /// <summary>Locks the logs of the last two days on a worker.</summary>
    /// <param name="maxCount">Below 1: all of them.</param>
    /// <param name="onSuccess">Whoever gets the packages takes them away again.</param>
    public void CreateFeedbackLogPackages(string? publicKey, int maxCount, Action<FeedbackLogPngPackage[]>? onSuccess, Action? onFailed) =>
        StartRoutine(DoCreateFeedbackLogPackages(publicKey, maxCount, onSuccess, onFailed));

    /// <summary>
    /// Call it only once the upload has ended: the packages' files are read one by one, each when
    /// its turn comes. A null array and null entries are skipped.
    /// </summary>
    public static void DisposeFeedbackLogPackages(FeedbackLogPngPackage?[]? packages)
    {
        foreach (var package in packages ?? [])
            package?.Dispose();
    }

    /// <summary>Sends one file after the other, since each answer brings the ticket for the next. The first that fails ends the upload.</summary>
    /// <param name="encodedImages">Pictures in Base64; they go first.</param>
    /// <param name="onSuccess">Gets where the files are now, in order.</param>
    public void UploadFeedbackImages(List<string>? encodedImages, FeedbackLogPngPackage?[]? logPackages, string token,
        Action<List<string>>? onSuccess, Action? onFailed) =>
        StartRoutine(DoUploadFeedbackImages(encodedImages, logPackages, token, onSuccess, onFailed));

    /// <param name="onDone">Whether the picture arrived, and the ticket for the next file.</param>
    public IEnumerator TryUploadOneImage(byte[]? imageBytes, string token, Action<string>? onUrl, Action<bool, string>? onDone)
    {
        (string? url, string? next) = (null, null);
        // No failure callback is passed; a failed upload shows only in url staying null.
        yield return DoUploadFeedbackImage(imageBytes, token, (address, ticket) => (url, next) = (address, ticket), null);
        if (url is not null)
            onUrl?.Invoke(url);
        // Without a new ticket the old one is handed back, so the caller still has one to go on
        // with.
        onDone?.Invoke(url is not null, string.IsNullOrEmpty(next) ? token : next);
    }

    private static IEnumerator DoCreateFeedbackLogPackages(string? publicKey, int maxCount, Action<FeedbackLogPngPackage[]>? onSuccess, Action? onFailed)
    {
        // A refusal comes back as null packages with its reason, so both outcomes leave the worker
        // as one pair.
        var work = Task.Run(() => FeedbackLogPngPackage.TryCreateAll(publicKey, maxCount, out var made, out var fault) ? (made, fault) : (null, fault));
        yield return Wait.For(work);
        // GetResult would throw a failed task's exception into this routine, and neither callback
        // would run. Such a task gives null packages and the exception's type name as the reason
        // instead.
        var (packages, reason) = work.IsCompletedSuccessfully
            ? work.GetAwaiter().GetResult()
            : (null, work.Exception?.GetBaseException().GetType().Name);
        if (packages is not null)
        {
            // One package with the older key wrapping is enough for the warning; the packages are
            // still delivered.
            if (packages.Any(static package => package.KeyWrapAlgorithmId == FeedbackLogPngPackage.KeyWrapRsaOaepSha1))
                LogUtil.Warning("[RequestManager] RSA-OAEP-SHA256 is unavailable; feedback logs use RSA-OAEP-SHA1 key wrapping on this platform.");
            onSuccess?.Invoke(packages);
            yield break;
        }
        LogUtil.Error("[RequestManager] Feedback log packaging failed: " + (string.IsNullOrEmpty(reason) ? "Unknown" : reason));
        onFailed?.Invoke();
    }

    private IEnumerator DoUploadFeedbackImages(List<string>? encodedImages, FeedbackLogPngPackage?[]? logPackages, string token,
        Action<List<string>>? onSuccess, Action? onFailed)
    {
        // Filled in upload order and handed over only when all files have arrived. After a failure
        // the caller gets none of the addresses, even those of files that did arrive.
        var addresses = new List<string>();
        // Each file is read only when its turn comes.
        var pictures = (encodedImages ?? []).Select(static picture => (Func<byte[]?>)(() => Decode(picture)));
        // A null package reads as null and so fails the whole upload, unlike in
        // DisposeFeedbackLogPackages, which passes over it.
        var logs = (logPackages ?? []).Select(static package => (Func<byte[]?>)(() => Read(package)));
        foreach (var read in pictures.Concat(logs))
        {
            // Set anew for each file, or the success of the file before would hide a failure. A
            // file that can't be read makes no call and leaves it false. An empty picture string
            // decodes to zero bytes, which DoUploadFeedbackImage refuses, so that ends the upload
            // too.
            var hasArrived = false;
            if (read() is { } file)
                yield return TryUploadOneImage(file, token, addresses.Add, (arrived, next) => (hasArrived, token) = (arrived, next));
            if (hasArrived)
                continue;
            onFailed?.Invoke();
            yield break;
        }
        // With no pictures and no logs the loop never runs, and the caller gets an empty list as a
        // success.
        onSuccess?.Invoke(addresses);

        static byte[]? Decode(string picture)
        {
            try
            {
                return Convert.FromBase64String(picture);
            }
            catch (FormatException fault)
            {
                LogUtil.Error("[RequestManager] Feedback image decode failed: " + fault.GetType().Name);
                return null;
            }
        }

        static byte[]? Read(FeedbackLogPngPackage? package)
        {
            // An empty or missing file gives null without a log entry; only a read that throws is
            // logged.
            if (package is not { Length: > 0 } || !File.Exists(package.FilePath))
                return null;
            try
            {
                return File.ReadAllBytes(package.FilePath);
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                LogUtil.Error("[RequestManager] Feedback log file read failed: " + fault.GetType().Name);
                return null;
            }
        }
    }

    /// <param name="imageBytes">Up to 8 MiB.</param>
    /// <param name="onSuccess">Where the file is now, and the ticket for the next one.</param>
    public IEnumerator DoUploadFeedbackImage(byte[]? imageBytes, string token, Action<string, string?>? onSuccess, Action? onFailed)
    {
        // The limit applies to the raw bytes, and a file of exactly that size passes. Base64 makes
        // the body about a third larger: 8,388,608 bytes become 11,184,812 characters.
        if (imageBytes is null or [] || imageBytes.Length > FEEDBACK_IMAGE_UPLOAD_MAX_BYTES)
        {
            onFailed?.Invoke();
            yield break;
        }
        var file = new RqUploadFeedbackImageModel { Token = token, ImageBase64 = Convert.ToBase64String(imageBytes) };
        yield return Call<RpUploadFeedbackImageModel>(file, reply =>
        {
            // A reply without an address is a failure even though the call itself went through,
            // since the feedback would have nothing to attach. A missing token is passed on as it
            // is, and TryUploadOneImage deals with it.
            if (string.IsNullOrWhiteSpace(reply.Url))
            {
                LogUtil.Error("[RequestManager] UploadImage response is empty.");
                onFailed?.Invoke();
            }
            else
                onSuccess?.Invoke(reply.Url, reply.Token);
        }, (kind, _, _) =>
        {
            NetworkErrorWarning(kind);
            LogUtil.Error("[RequestManager] Feedback image upload failed.");
            onFailed?.Invoke();
        }, FEEDBACK_IMAGE_UPLOAD_TIMEOUT, FEEDBACK_IMAGE_UPLOAD_RETRY_TIMES);
    }

    public void SendFeedback(string content, string emailAddress, List<string> attachments, FeedbackType type,
        Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        SendFeedback(null, content, emailAddress, attachments, type, onSuccess, onFailed);

    /// <summary>From the feedback form.</summary>
    /// <param name="attachmentUrls">Of the files that were uploaded.</param>
    public void SendFeedbackV2(string content, string emailAddress, List<string> attachmentUrls, FeedbackType type,
        Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        SendFeedback(CallPaths.FeedbackForm, content, emailAddress, attachmentUrls, type, onSuccess, onFailed);

    /// <summary>
    /// Both public variants end here with the same body and differ only in the path. The content
    /// gets a first line with the platform level, so "Hello" is sent as "V35\nHello". The paid
    /// amount is 0 while the player's data isn't valid.
    /// </summary>
    private void SendFeedback(string? path, string content, string emailAddress, List<string> attachments, FeedbackType type,
        Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        Call(new RqSendFeedbackModel
        {
            UserId = PlayerDataManager.Instance.UserId,
            Topic = type.ToString(),
            Content = $"V{PlatformLevel}\n{content}",
            EmailAddress = emailAddress,
            PaymentAmount = PlayerDataManager.Instance.IsValid() ? PlayerDataManager.Instance.TotalPayAmount : 0,
            Attachments = attachments,
        }, (RpSendFeedbackModel reply) =>
        {
            // The caller hears of the success first. The address is recorded only after the server
            // has taken the feedback, and an empty one is left out; it must not be null, since its
            // length is read.
            onSuccess?.Invoke(reply);
            if (emailAddress.Length == 0)
                return;
            AnalyticsUtility.UpdateLatestFeedbackEmail(emailAddress);
            AnalyticsUtility.UserFeedback(emailAddress);
        }, Warned(onFailed), retries: FEEDBACK_SEND_RETRY_TIMES, path: path);
}
