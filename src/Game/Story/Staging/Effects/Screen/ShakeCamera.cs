using System.Numerics;
using Quorvel.Scene;

namespace Quorvel;

/// <summary>Jolts a camera for a moment, a limited number of times a second.</summary>
public class ShakeCamera : Component
{
    private const float ShakeDelta = 0.005f;

    [Field] private float shakeLevel = 3;

    /// <summary>Seconds.</summary>
    [Field] private float setShakeTime = 0.5f;

    [Field] private float shakeFps = 45;

    /// <summary>Where the camera looks from now on; it stays there.</summary>
    [Field] private Vector2 shakeCenter;

    /// <summary>Null: the camera on the same object.</summary>
    [Field] protected Camera? targetCamera;

    private float timeLeft, frameTime;

    protected override void OnEnable()
    {
        targetCamera ??= Get<Camera>();
        // The first jolt comes at once.
        (timeLeft, frameTime) = (setShakeTime, 0.03f);
    }

    protected override void OnUpdate()
    {
        if (timeLeft <= 0 || !targetCamera.Alive())
            return;
        timeLeft -= Time.Delta;
        if (timeLeft <= 0)
        {
            Enabled = false;
            return;
        }
        frameTime += Time.Delta;
        if (1.0 / shakeFps >= frameTime)
            return;
        frameTime = 0;
        Place(Jolt(targetCamera.PixelWidth), Jolt(targetCamera.PixelHeight));
    }

    protected override void OnDisable() => Place(0, 0);

    private float Jolt(int pixels) => ShakeDelta * (shakeLevel * Random.Shared.NextSingle() - 1) * pixels / 100;

    private void Place(float x, float y)
    {
        if (targetCamera.Alive())
            targetCamera.Jolt = shakeCenter + new Vector2(x, y);
    }
}

/// <summary>The same for the background, whoever carries it.</summary>
public sealed class ShakeSceneCamera : ShakeCamera
{
    protected override void OnEnable()
    {
        targetCamera = StoryScene.SceneCamera;
        base.OnEnable();
    }
}
