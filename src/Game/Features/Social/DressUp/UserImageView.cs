using System.Numerics;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>Shows the player's figure in its place.</summary>
public sealed class UserImageView : Component
{
    [Field] private RawImage RawImage = null!;

    private Tween? MoveTween;

    public static UserImageScene? Scene => LobbyScene.UserImageScene;

    /// <summary>As high as the canvas.</summary>
    public void Init(Vector2 canvasSize)
    {
        if (Scene is { } scene)
        {
            scene.InitSceneAndChar();
            RawImage.Texture = scene.RT;
        }
        RawImage.Box.Size = new Vector2(Screen.Width, Screen.Height);
        RawImage.Object.LocalScale = new Vector2(canvasSize.Y / Screen.Height);
    }

    /// <summary>Until the player has chosen a body, only its outline shows.</summary>
    public void CheckSilhouette()
    {
        if (UserImageManager.Instance.IsUserImageChoosed)
            CloseSilhouette();
        else
            ShowSilhouette();
    }

    public void ShowSilhouette() => Scene?.ShowSilhouette();

    public void CloseSilhouette() => Scene?.CloseSilhouette();

    public void MoveLeft(Action? callback = null) => Move(Scene?.DoCharacterCameraMove(), callback);

    public void MoveMiddle(Action? callback = null) => Move(Scene?.RevertCharacterCameraMove(), callback);

    public void HideView() => Object.SetActive(false);

    public void ShowView()
    {
        Object.SetActive(true);
        RefreshView();
    }

    public void RefreshView() => Scene?.RefreshImageView();

    private void Move(Sequence? way, Action? callback)
    {
        MoveTween?.Kill();
        MoveTween = way;
        if (way is null)
            callback?.Invoke();
        else if (callback is not null)
            way.OnComplete(callback);
    }
}
