/*
 * Shows a picture and frame from the texts that the caller hands in, without touching the player
 * data; text that is no number counts as 0. A picture from the web goes through GetAvatar instead,
 * which has to run as a routine.
 */
using System.Collections;
using Quorvel.Assets;

namespace Quorvel.UI;

/// <summary>Somebody else's picture in its frame.</summary>
public sealed class UIUserCustomAvatar : Component
{
    [Field] public bool IsShowFrame = true;
    [Field] public Image AvatarImage = null!;
    [Field] public SceneObject FrameNode = null!;

    public void InitAvatar(string? avatar, string? avatarFrame)
    {
        RefreshUserAvatar(avatar);
        if (IsShowFrame)
            RefreshUserAvatarFrame(avatarFrame);
    }

    public void RefreshUserAvatar(string? avatar) => ProfilePictures.Show(AvatarImage, ProfilePictures.Parse(avatar) ?? 0);

    public void RefreshUserAvatarFrame(string? avatarFrame) => ProfilePictures.PutFrame(FrameNode, ProfilePictures.Parse(avatarFrame) ?? 0)?.SetUnlockState();

    /// <summary>A picture from the web; a general one until it is there.</summary>
    public IEnumerator GetAvatar(string? url)
    {
        yield return RequestManager.Instance.RequestUserAvatar(url, picture =>
        {
            // The answer comes after a wait, and this component may be gone by then.
            if (this.Alive())
                AvatarImage.Sprite = new Sprite(picture) { Pivot = default };
        }, () =>
        {
            // Without the atlas or its sprite the image stays as it was.
            if (this.Alive() && ResourcesWrapper.LoadUserIconAtlas()?.GetSprite("default") is { } general)
                AvatarImage.Sprite = general;
        });
    }
}
