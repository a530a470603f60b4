namespace Quorvel.UI;

/// <summary>
/// The paper that lies over a story's poster. Where it is longer than the screen it can be drawn up: the poster darkens then, and an arrow
/// tells in which direction there is more.
/// </summary>
public sealed class StorySheet : Component
{
    /// <summary>So much of the poster always shows (canvas pixels).</summary>
    private const float LeastPoster = 560;

    [Field] private ScrollView bottomScroll = null!;
    [Field] private UIRect Content = null!, Paper = null!;
    [Field] private LayoutElement Window = null!;
    [Field] private Image BlackMask = null!;
    [Field] private Image? BottomMask, BottomMaskAdd;
    [Field] private Animator? arrow;
    [Field] private float arrowShowValue = 0.1f, BlackMaskShowValue = 0.1f, BlackMaskAlpha = 0.6f, BlackMaskAnimDuration = 0.2f;
    [Field] private Curve? BlackMaskAnimCurve;

    private readonly TweenRecorder fading = new();
    private bool isDark;

    private bool CanMove => Content.Height > bottomScroll.Viewport.Height + 1;

    /// <summary>After its texts have changed: it stands on the lower edge and is as high as they are.</summary>
    public void Fit()
    {
        Layout.RebuildNow(Paper);
        Window.PreferredHeight = Window.MinHeight = Math.Max(LeastPoster, bottomScroll.Viewport.Height - Paper.Height);
        Layout.RebuildNow(Content);
        arrow?.Object.SetActive(CanMove);
    }

    public void ClearMask()
    {
        BlackMask.Object.SetActive(true);
        (BlackMask.Alpha, isDark) = (0, false);
        bottomScroll.VerticalPosition = 1;
    }

    public void HideMask() => BlackMask.Object.SetActive(false);

    protected override void OnEnable()
    {
        bottomScroll.Changed.AddListener(MoveScroll);
        Screen.Resized += Fit;
    }

    protected override void OnDisable()
    {
        bottomScroll.Changed.RemoveListener(MoveScroll);
        Screen.Resized -= Fit;
    }

    /// <param name="position">y 1: not drawn up.</param>
    private void MoveScroll(System.Numerics.Vector2 position)
    {
        var height = CanMove ? position.Y : 1;
        if (arrow.Alive())
        {
            var (isUp, isDown) = (height >= arrowShowValue, height <= 1 - arrowShowValue);
            arrow.SetBool("IsOut", !isUp && !isDown);
            arrow.Object.LocalScale = new System.Numerics.Vector2(1, isUp ? 1 : -1);
        }
        if (isDark == height <= BlackMaskShowValue)
            return;
        isDark = !isDark;
        if (isDark)
            Fade(BlackMaskAlpha, 0, 0);
        else
            Fade(0, 1, 0.667f);
    }

    private void Fade(float dark, float shade, float secondShade)
    {
        fading.KillAllTweens();
        foreach (var (image, alpha) in new[] { (BlackMask, dark), (BottomMask, shade), (BottomMaskAdd, secondShade) })
            fading.RecordTween(image?.FadeTo(alpha, BlackMaskAnimDuration).Ease(BlackMaskAnimCurve ?? Curve.Of(Ease.OutQuad)).OwnedBy(this));
    }
}
