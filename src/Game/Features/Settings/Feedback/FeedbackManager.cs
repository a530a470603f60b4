using System.Collections;

namespace Quorvel.FeedbackSystem;

/// <summary>Sends a letter to the makers, with its pictures and the locked logs of the last two days. Main thread.</summary>
public sealed class FeedbackManager : SimpleSingleton<FeedbackManager>
{
    /// <summary>Of a picture, in megabytes.</summary>
    private static float ImageSizeMax => GlobalSettings.Instance?.imageUploadSizeMax ?? 0;

    public static bool IsLegalFileSize(long size) => ImageSizeMax * 1024 * 1024 > size;

    /// <param name="attachments">Pictures in Base64.</param>
    /// <param name="onFailed">One of the two is called, once. Whatever failed: nothing was sent.</param>
    public void SendFeedback(string content, string emailAddress, List<string>? attachments, Action? onSuccess, Action? onFailed)
    {
        List<string> pictures = [.. attachments ?? []];
        RequestManager.Instance.RequestPrepareUpload(async ticket =>
        {
            var (packages, error) = await Task.Run(() => FeedbackLogPngPackage.TryCreateAll(ticket.PublicKey, ticket.MaxLogFileCount, out var made, out var fault) ? (made, fault) : (null, fault));
            if (packages is null)
            {
                LogUtil.Error("[FeedbackManager] The logs could not be packed: " + error);
                onFailed?.Invoke();
                return;
            }
            RequestManager.Instance.StartRoutine(Upload(pictures, packages, ticket.Token!, addresses =>
            {
                if (addresses is null)
                    onFailed?.Invoke();
                else
                    RequestSendFeedback(content, emailAddress, addresses, FeedbackType.Default, onSuccess, onFailed);
            }));
        }, onFailed);
    }

    public void RequestSendFeedback(string content, string emailAddress, List<string> attachments, FeedbackType type, Action? onSuccess, Action? onFailed) =>
        RequestManager.Instance.SendFeedbackV2(content, emailAddress, attachments, type, _ => onSuccess?.Invoke(), onFailed);

    /// <summary>The picture in Base64; empty when it can't be read or is too large.</summary>
    public string UploadImage(string? imgPath)
    {
        try
        {
            return File.Exists(imgPath) && new FileInfo(imgPath).Length is > 0 and var size && IsLegalFileSize(size) ? Convert.ToBase64String(File.ReadAllBytes(imgPath)) : "";
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            LogUtil.Warning("[FeedbackManager] A picture can't be read: " + fault.Message);
            return "";
        }
    }

    /// <summary>Null for what is no picture.</summary>
    public Sprite? LoadSprit(string textureStr) => PictureFile.Decode(Convert.FromBase64String(textureStr)) is { } picture ? new Sprite(picture) : null;

    /// <param name="callback">Gets null when the player chose none.</param>
    public void PickImage(Action<string?> callback) => Platform.Current.PickPicture(callback);

    /// <summary>One after the other, since each answer brings the ticket for the next.</summary>
    /// <param name="onDone">Gets the addresses in order, null when one file failed.</param>
    private static IEnumerator Upload(List<string> pictures, FeedbackLogPngPackage[] packages, string token, Action<List<string>?> onDone)
    {
        var addresses = new List<string>();
        var isWell = true;
        try
        {
            foreach (var read in pictures.Select(static picture => (Func<byte[]>)(() => Convert.FromBase64String(picture)))
                .Concat(packages.Select(static package => (Func<byte[]>)(() => File.ReadAllBytes(package.FilePath)))))
            {
                byte[]? file = null;
                try
                {
                    file = read();
                }
                catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or FormatException)
                {
                    LogUtil.Error("[FeedbackManager] A file can't be read: " + fault.Message);
                }
                yield return RequestManager.Instance.TryUploadOneImage(file, token, addresses.Add, (arrived, next) => (isWell, token) = (arrived, next));
                if (!isWell)
                    break;
            }
        }
        finally
        {
            foreach (var package in packages)
                package.Dispose();
        }
        onDone(isWell ? addresses : null);
    }
}
