using System.Numerics;
using Quorvel.Scene;

namespace Quorvel;

/// <summary>
/// Lets the animation of a template move a camera that isn't its own: clips change these fields. What is switched on goes back when the
/// template goes, but for the relative size.
/// </summary>
public class CameraProxy : Component
{
    /// <summary>Null: the camera on the same object.</summary>
    [Field] protected Camera? targetCamera;

    [Field] private Vector2 localPositionXY;
    [Field] private bool localPositionXYEnabled;

    /// <summary>Degrees.</summary>
    [Field] private float localEulerAngles;

    [Field] private bool localEulerAnglesEnabled;
    [Field] private float size;
    [Field] private bool sizeEnabled;

    /// <summary>Added to the size that the camera had at first. Goes before <see cref="size"/>.</summary>
    [Field] private float relativeSize;

    [Field] private bool relativeSizeEnabled;

    private Vector2 oldPosition;
    private float oldAngle, oldSize;

    protected override void OnEnable()
    {
        // A camera of its own was only there to design the template.
        if (targetCamera is not null && Get<Camera>() is { } own && own != targetCamera)
            own.Destroy();
        targetCamera ??= Get<Camera>();
        if (targetCamera is null)
            return;
        // Nothing changes until the animation does.
        var place = targetCamera.Object.LocalPosition;
        localPositionXY = oldPosition = new Vector2(place.X, place.Y);
        localEulerAngles = oldAngle = targetCamera.Object.LocalAngle;
        size = oldSize = targetCamera.Size;
        relativeSize = 0;
    }

    /// <summary>After the animation.</summary>
    protected override void OnLateUpdate()
    {
        Apply(localPositionXY, localEulerAngles, size);
        if (relativeSizeEnabled && targetCamera.Alive())
            targetCamera.Size = oldSize + relativeSize;
    }

    protected override void OnDisable() => Apply(oldPosition, oldAngle, oldSize);

    private void Apply(Vector2 position, float angle, float newSize)
    {
        if (!targetCamera.Alive())
            return;
        var camera = targetCamera.Object;
        if (localPositionXYEnabled)
            camera.LocalPosition = new Vector3(position, camera.LocalPosition.Z);
        if (localEulerAnglesEnabled)
            camera.LocalAngle = angle;
        if (sizeEnabled)
            targetCamera.Size = newSize;
    }
}

/// <summary>Of the background's camera.</summary>
public sealed class SceneCameraProxy : CameraProxy
{
    protected override void OnEnable()
    {
        targetCamera = StoryScene.SceneCamera;
        base.OnEnable();
    }
}

/// <summary>Of the characters' camera.</summary>
public sealed class CharacterCameraProxy : CameraProxy
{
    protected override void OnEnable()
    {
        targetCamera = StoryScene.CharacterCamera;
        base.OnEnable();
    }
}
