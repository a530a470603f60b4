using System.Numerics;

/// <summary>Sizes and places of the two cameras, to return to after a special framing.</summary>
public sealed record RecoveryData(
    float CharacterCameraOrthosize, float SceneCameraOrthosize, Vector3 CharacterCameraOffset, Vector3 SceneCameraOffset, Rect? SceneCameraBounds);
