/// <summary>Frames the story's two cameras: the one of the background and the one of the characters.</summary>
public class CameraManager
{
    public ModelZoom CurrentCharacterModelZoom = ModelZoom.Full;
    public ModelZoom CurrentSceneModelZoom = ModelZoom.Full;
    public CameraMoveDirection CurCameraMoveDirection = CameraMoveDirection.Center;

    public void Init() => ResetCameraState();

    public void ResetSceneCamera() { }

    public void ResetCharCamera() { }

    /// <summary>Forgets shots and side; the cameras stay.</summary>
    public void ResetCameraState()
    {
        CurrentCharacterModelZoom = CurrentSceneModelZoom = ModelZoom.Full;
        CurCameraMoveDirection = CameraMoveDirection.Center;
    }

    public void KillAllTweens() { }

    public bool IsSceneCameraCentralized() => CurCameraMoveDirection == CameraMoveDirection.Center;

    public void InstantCentralizeSceneCamera() { }

    public Tween DOCentralizeSceneCamera() => new Sequence();

    public Tween DOCenterCameraAnimation(float time) => new Sequence();

    /// <summary>Turns to the side of the speaker.</summary>
    public Tween DOSwitchCharacterCameraAnimation(LineDialogue line, float time) => new Sequence();

    /// <summary>Seconds.</summary>
    public float GetDOModelZoomTime() => Quorvel.ZoomSettings.Current.ModelZoomDuration;

    public void DoModelZoom(ModelZoom zoom, ModelZoomType type) => DoModelZoomImmediately(zoom, type, -1);

    /// <param name="duration">Seconds; -1: as tuned.</param>
    public void DoModelZoomImmediately(ModelZoom zoom, ModelZoomType type, float duration)
    {
        if (type != ModelZoomType.SceneOnly)
            CurrentCharacterModelZoom = zoom;
        if (type != ModelZoomType.CharacterOnly)
            CurrentSceneModelZoom = zoom;
    }

    /// <summary>Along a wide background.</summary>
    public Tween DOMove(LineCameraMove line) => new Sequence();

    public void InstantMove(LineCameraMove line, int panelSize) { }

    /// <param name="direction">One of <see cref="CommandConstants.CAMERA_MOVE_DIRECTIONS"/>.</param>
    public void SetCameraPosition(string direction) { }

    public Tween DoCameraZoom(LineCameraZoom line, bool isInstant) => new Sequence();

    public void InstantCameraZoom(LineCameraZoom line) { }

    public Tween DoCharZoom(ScalingData scaling) => new Sequence();

    public void InstantZoomTo(ScalingData scaling) { }

    public virtual void InstantRevertCharCameraZoom() { }

    public Tween DoCompleteViewCharZoom() => new Sequence();

    public Tween DoWholeBodyZoom() => new Sequence();

    public Tween DoTVZoom(float duration) => new Sequence();

    /// <summary>Back to where the cameras stood before a special framing.</summary>
    public void DoRecoveryImmediately() { }
}
