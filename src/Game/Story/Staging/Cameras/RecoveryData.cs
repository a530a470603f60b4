using System.Numerics;
using Quorvel;

/// <summary>How the two cameras stood, to return to after a special framing.</summary>
public sealed record RecoveryData(
    float CharacterCameraOrthosize, float SceneCameraOrthosize, Vector3 CharacterCameraOffset, Vector3 SceneCameraOffset, Rect? SceneCameraBounds,
    ModelZoom CharacterModelZoom, ModelZoom SceneModelZoom, CameraMoveDirection Direction);
