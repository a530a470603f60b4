using System.Collections;
using Quorvel.Scene;
using Quorvel.UI;

/// <summary>A blurred picture of the scene behind a view, taken once when the view opens.</summary>
public sealed class UISceneBlurMask : Component
{
    [Field] private RawImage _blurImage = null!;

    /// <summary>Radius in pixels of the reference screen.</summary>
    [Field] private float blurSize = 12;

    private Routine? _coroutine;

    /// <summary>Takes the picture anew.</summary>
    public void EnableBlur()
    {
        DisableBlur();
        _coroutine = StartRoutine(TakePicture());
    }

    /// <summary>The scene shows as it is.</summary>
    public void DisableBlur()
    {
        StopRoutine(_coroutine);
        _coroutine = null;
        _blurImage.Enabled = false;
        _blurImage.Texture = null;
    }

    protected override void OnEnable() => EnableBlur();

    protected override void OnStart() => RefreshUI();

    /// <summary>Lets the picture cover the cut-outs, too.</summary>
    public void RefreshUI()
    {
        if (UIChiefDirector.Instance is not { } root)
            return;
        var layer = root.storyMiddleUILayer;
        Object.Box.OffsetMax = Object.Box.OffsetMax with { Y = layer.TopCutout.Height };
        Object.Box.OffsetMin = Object.Box.OffsetMin with { Y = -layer.BottomCutout.Height };
    }

    protected override void OnDisable() => DisableBlur();

    private IEnumerator TakePicture()
    {
        yield return Wait.NextFrame;
        if (StoryScene.SceneCamera is not { } camera)
            yield break;
        var (picture, blur) = (new RenderTexture(Screen.Width / 2, Screen.Height / 2), new BlurEffect { Size = blurSize });
        camera.AddEffect(blur);
        camera.RenderTo(picture);
        camera.RemoveEffect(blur);
        _blurImage.Texture = picture;
        _blurImage.Enabled = true;
    }
}
