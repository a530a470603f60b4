using Server.Models.Response;

namespace Quorvel.FeedbackSystem;

/// <summary>Sends a letter to the makers, with its pictures and the locked logs of the last two days. Main thread.</summary>
public sealed class FeedbackManager : SimpleSingleton<FeedbackManager>
{
    /// <summary>What was written and not sent, for as long as the game is open.</summary>
    public (string Email, string Message) Draft { get; set; } = ("", "");

    protected override bool IsOfPlayer => true;

    /// <summary>Of a picture, in megabytes.</summary>
    private static float ImageSizeMax => GlobalSettings.Instance?.imageUploadSizeMax ?? 0;

    public static bool IsLegalFileSize(long size) => ImageSizeMax * 1024 * 1024 > size;

    /// <param name="attachments">Pictures in Base64.</param>
    /// <param name="onFailed">One of the two is called, once. Whatever failed: nothing was sent.</param>
    public void SendFeedback(string content, string emailAddress, List<string>? attachments, Action? onSuccess, Action? onFailed)
    {
        List<string> pictures = [.. attachments ?? []];
        var server = RequestManager.Instance;
        server.RequestPrepareUpload(LockLogs, onFailed);

        void LockLogs(RpPrepareUploadModel ticket) =>
            server.CreateFeedbackLogPackages(ticket.PublicKey, ticket.MaxLogFileCount, packages => Upload(packages, ticket.Token!), onFailed);

        void Upload(FeedbackLogPngPackage[] packages, string token) => server.UploadFeedbackImages(pictures, packages, token,
            addresses =>
            {
                DisposePackages(packages);
                RequestSendFeedback(content, emailAddress, addresses, FeedbackType.Default, onSuccess, onFailed);
            },
            () =>
            {
                DisposePackages(packages);
                onFailed?.Invoke();
            });
    }

    public void RequestSendFeedback(string content, string emailAddress, List<string> attachments, FeedbackType type, Action? onSuccess, Action? onFailed) =>
        RequestManager.Instance.SendFeedbackV2(content, emailAddress, attachments, type, _ => onSuccess?.Invoke(), onFailed);

    /// <summary>The picture in Base64; empty when it can't be read or is too large.</summary>
    public string UploadImage(string? imgPath) => SetFileToString(imgPath, enforceImageSizeLimit: true);

    /// <summary>The file in Base64; empty when there is nothing to read.</summary>
    public string SetFileToString(string? filePath, bool enforceImageSizeLimit)
    {
        try
        {
            if (File.Exists(filePath) && new FileInfo(filePath).Length is > 0 and <= int.MaxValue and var size
                && (!enforceImageSizeLimit || IsLegalFileSize(size)))
                return Convert.ToBase64String(File.ReadAllBytes(filePath));
            return "";
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            LogUtil.Warning("[FeedbackManager] A picture can't be read: " + fault.Message);
            return "";
        }
    }

    /// <summary>Null for what is no picture.</summary>
    public Texture? GetTextureByString(string textureStr) => PictureFile.Decode(Convert.FromBase64String(textureStr));

    /// <summary>Null for what is no picture.</summary>
    public Sprite? LoadSprit(string textureStr) => GetTextureByString(textureStr) is { } picture ? new Sprite(picture) { Pivot = default } : null;

    /// <param name="callback">Gets null when the player chose none.</param>
    public void PickImage(Action<string?> callback) => Pick(several: false, paths => callback(paths.FirstOrDefault()));

    /// <param name="callback">Gets an empty list when the player chose none.</param>
    public void PickImages(Action<string[]> callback) => Pick(several: true, callback);

    public void DisposePackages(FeedbackLogPngPackage?[]? packages) => RequestManager.DisposeFeedbackLogPackages(packages);

    private static void Pick(bool several, Action<string[]> callback) => Platform.Current.PickPictures(several, paths =>
    {
        if (paths is null)
            UITipCache.Instance.AddTipsDict("FILES_NO_DIALOG");
        callback(paths ?? []);
    });
}
