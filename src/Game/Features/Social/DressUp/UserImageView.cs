using System.Numerics;
using Quorvel.Scene;

namespace Quorvel.UI;

/// <summary>Shows the player's figure in its place.</summary>
public sealed class UserImageView : Component
{
    [Field] private RawImage RawImage = null!;

    private Tween? MoveTween;
    private Action? arrived;

    public static UserImageScene? Scene => LobbyScene.UserImageScene;

    protected override void OnEnable()
    {
        // Before it was set up there is nothing to wake.
        if (RawImage.Texture.Alive())
            LobbyScene.LoadUserImageScene();
    }

    protected override void OnDisable()
    {
        if (Scenes.FindFirst<UserImageView>() is null)
            LobbyScene.LetUserImageSceneSleep();
    }

    /// <summary>As high as the canvas.</summary>
    public void Init(Vector2 canvasSize)
    {
        LobbyScene.LoadUserImageScene();
        if (Scene is { } scene)
        {
            scene.InitSceneAndChar();
            scene.FitScreen();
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

    /// <summary>Another move may begin on the way: what waits for this one then waits for that.</summary>
    private void Move(Sequence? way, Action? callback)
    {
        arrived += callback;
        MoveTween?.Kill();
        MoveTween = way;
        if (way is null)
            Arrive();
        else
            way.OnComplete(Arrive);
    }

    private void Arrive()
    {
        var waiting = arrived;
        arrived = null;
        waiting?.Invoke();
    }
}
