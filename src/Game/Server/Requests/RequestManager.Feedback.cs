using System.Collections;
using Quorvel.UserData;
using Server.Models.Request;
using Server.Models.Response;

namespace Quorvel;

public enum FeedbackType
{
    Default,
}

// Letters to the makers, with files. They also go out when nobody could log in.
public sealed partial class RequestManager
{
    /// <summary>What a phone of today would say.</summary>
    private const int PlatformLevel = 35;

    private static int KnownUserId => PlayerDataManager.Instance.IsValid() ? PlayerDataManager.Instance.UserId : 0;

    /// <param name="onSuccess">Gets the ticket for the first file.</param>
    public void RequestPrepareUpload(Action<RpPrepareUploadModel>? onSuccess, Action? onFailed) => Call<RpPrepareUploadModel>(new RqPrepareUploadModel(), reply =>
    {
        if (string.IsNullOrWhiteSpace(reply.Token))
        {
            LogUtil.Error("[RequestManager] PrepareUpload response is empty.");
            onFailed?.Invoke();
        }
        else
            onSuccess?.Invoke(reply);
    }, Warned(onFailed), retries: FEEDBACK_PREPARE_UPLOAD_RETRY_TIMES, userId: KnownUserId);

    /// <param name="onDone">Whether it arrived, and the ticket for the next file.</param>
    public IEnumerator TryUploadOneImage(byte[]? imageBytes, string token, Action<string>? onUrl, Action<bool, string>? onDone)
    {
        (string? url, string? next) = (null, null);
        yield return DoUploadFeedbackImage(imageBytes, token, (address, ticket) => (url, next) = (address, ticket), null);
        if (url is not null)
            onUrl?.Invoke(url);
        onDone?.Invoke(url is not null, string.IsNullOrEmpty(next) ? token : next);
    }

    /// <param name="imageBytes">Up to 8 MiB.</param>
    /// <param name="onSuccess">Where the file is now, and the ticket for the next one.</param>
    public IEnumerator DoUploadFeedbackImage(byte[]? imageBytes, string token, Action<string, string?>? onSuccess, Action? onFailed)
    {
        if (imageBytes is null or [] || imageBytes.Length > FEEDBACK_IMAGE_UPLOAD_MAX_BYTES)
        {
            onFailed?.Invoke();
            yield break;
        }
        yield return Call<RpUploadFeedbackImageModel>(new RqUploadFeedbackImageModel { Token = token, ImageBase64 = Convert.ToBase64String(imageBytes) }, reply =>
        {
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
        }, FEEDBACK_IMAGE_UPLOAD_TIMEOUT, FEEDBACK_IMAGE_UPLOAD_RETRY_TIMES, userId: KnownUserId);
    }

    public void SendFeedback(string content, string emailAddress, List<string> attachments, FeedbackType type, Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        SendFeedback(null, content, emailAddress, attachments, type, onSuccess, onFailed);

    /// <summary>From the feedback form.</summary>
    /// <param name="attachmentUrls">Of the files that were uploaded.</param>
    public void SendFeedbackV2(string content, string emailAddress, List<string> attachmentUrls, FeedbackType type, Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        SendFeedback(CallPaths.FeedbackForm, content, emailAddress, attachmentUrls, type, onSuccess, onFailed);

    private void SendFeedback(string? path, string content, string emailAddress, List<string> attachments, FeedbackType type, Action<RpSendFeedbackModel>? onSuccess, Action? onFailed) =>
        Call(new RqSendFeedbackModel
        {
            UserId = KnownUserId,
            Topic = type.ToString(),
            Content = $"V{PlatformLevel}\n{content}",
            EmailAddress = emailAddress,
            PaymentAmount = PlayerDataManager.Instance.IsValid() ? PlayerDataManager.Instance.TotalPayAmount : 0,
            Attachments = attachments,
        }, (RpSendFeedbackModel reply) =>
        {
            if (emailAddress.Length > 0)
            {
                AnalyticsUtility.UserFeedback(emailAddress);
                AnalyticsUtility.UpdateLatestFeedbackEmail(emailAddress);
            }
            onSuccess?.Invoke(reply);
        }, Warned(onFailed), retries: FEEDBACK_SEND_RETRY_TIMES, userId: KnownUserId, path: path);
}
