/*
 * Copies another camera's size and mirrored position to this object, once when enabled and then at
 * each late update.
 */
using System.Numerics;

namespace Quorvel;

/// <summary>Keeps the camera of what stands before the characters in step with theirs.</summary>
public sealed class FrontCharacterCameraControl : Component
{
    [Field] private Camera? _mainCamera;

    private Camera? targetCamera;

    protected override void OnEnable()
    {
        targetCamera = Get<Camera>();
        Follow();
    }

    protected override void OnLateUpdate() => Follow();

    private void Follow()
    {
        // While either camera is missing or off, the last size and place stay.
        if (!_mainCamera.Alive() || !_mainCamera.ActiveAndEnabled || targetCamera is not { ActiveAndEnabled: true })
            return;
        targetCamera.Size = _mainCamera.Size;
        var place = _mainCamera.Object.LocalPosition;
        // With the main camera at (2, -1), this object goes to (-2, 1) and keeps its own Z.
        Object.LocalPosition = new Vector3(-place.X, -place.Y, Object.LocalPosition.Z);
    }
}
