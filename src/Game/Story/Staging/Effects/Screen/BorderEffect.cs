using System.Numerics;
using Quorvel.Scene;

namespace Quorvel;

/// <summary>Pieces that stay on the edges of the screen, however close the camera of the background comes.</summary>
public class BorderEffect : ScriptControlledEffect
{
    /// <summary>Each may be missing.</summary>
    [Field] private SceneObject? Left, Right, Up, Down;

    protected static float BaseSize => ZoomSettings.Current.SceneCameraOrthosize;

    protected override void OnEnable() => Screen.Resized += Fit;

    protected override void OnStart() => Fit();

    /// <summary>After the camera has moved.</summary>
    protected override void OnLateUpdate()
    {
        if (StoryScene.SceneCamera is { } camera)
            Object.LocalScale = new Vector2(camera.Size / BaseSize);
    }

    protected override void OnDisable() => Screen.Resized -= Fit;

    private void Fit()
    {
        var (w, h) = (BaseSize * Screen.Width / Screen.Height, BaseSize);
        Place(Left, -w, 0);
        Place(Right, w, 0);
        Place(Up, 0, h);
        Place(Down, 0, -h);
    }

    private static void Place(SceneObject? piece, float x, float y)
    {
        if (piece.Alive())
            piece.LocalPosition = new Vector3(x, y, 0);
    }
}
