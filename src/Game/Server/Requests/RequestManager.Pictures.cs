using System.Collections;
using System.Text;
using Quorvel;
using Quorvel.Assets;

namespace Server;

// Pictures of players that live at a web address.
public sealed partial class RequestManager
{
    private const string AvatarPath = "UserAvatar/";
    private const int JpegQuality = 75;

    /// <summary>Fetched once, then from this device.</summary>
    /// <param name="success">Owns the picture.</param>
    /// <param name="failed">Comes first while the picture is on its way, so that something else can show, and again when it doesn't arrive.</param>
    public IEnumerator RequestUserAvatar(string? url, Action<Texture>? success, Action? failed)
    {
        if (string.IsNullOrEmpty(url))
        {
            failed?.Invoke();
            yield break;
        }
        var path = AvatarPath + DigestUtility.MD5(Encoding.UTF8.GetBytes(url));
        if (PersistentFileUtil.ReadAllBytes(path) is { } stored && PictureFile.Decode(stored) is { } known)
        {
            success?.Invoke(known);
            yield break;
        }
        failed?.Invoke();
        using var request = OrvaneWebRequestWrapper.GetTexture(url);
        yield return request.SendWebRequest();
        if (request.error is not null || request.downloadHandler.texture is not { } picture)
        {
            failed?.Invoke();
            yield break;
        }
        success?.Invoke(picture);
        PersistentFileUtil.CreateDirectory(AvatarPath);
        PersistentFileUtil.WriteAllBytes(path, PictureFile.ToJpeg(picture, JpegQuality));
    }
}
