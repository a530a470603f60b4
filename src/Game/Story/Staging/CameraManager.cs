/// <summary>The cameras of scene and characters.</summary>
public class CameraManager
{
    public ModelZoom CurrentCharacterModelZoom = ModelZoom.Full;
    public ModelZoom CurrentSceneModelZoom = ModelZoom.Full;
    public CameraMoveDirection CurCameraMoveDirection = CameraMoveDirection.Center;

    public virtual void InstantRevertCharCameraZoom() { }
}
