using System.Numerics;
using Quorvel.Scene;

namespace Quorvel;

/// <summary>Stretches a picture of the reference screen over the whole one, however close the camera of the background comes.</summary>
public sealed class ScaleScreen : ScriptControlledEffect
{
    private const float ReferenceShape = 1080f / 1920;

    [Field] private bool IsUpdate = true;

    private Vector2 originalSize = Vector2.One;

    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnStart() => Fit();

    /// <summary>After the camera has moved.</summary>
    protected override void OnLateUpdate()
    {
        if (IsUpdate && StoryScene.SceneCamera is { } camera)
            Object.LocalScale = originalSize * camera.Size / ZoomSettings.Current.SceneCameraOrthosize;
    }

    protected override void OnDisable() => Screen.Resized -= Fit;

    // The height of the view is the same in every window.
    private void Fit() => Object.LocalScale = originalSize = new Vector2((float)Screen.Width / Screen.Height / ReferenceShape, 1);
}
