using System.Numerics;

namespace Quorvel.UI;

/// <summary>A view that slides in from the right and out again.</summary>
public abstract class UITweenAnimationView : UIBaseAnimationView
{
    private const float OutsideX = 1200;
    private const float PausedX = -300;
    private const float MaskAlpha = 0.65f;
    private static readonly Curve EnterCurve = new Curve((0, 0), (0.4f, 0.8f), (1, 1)).Smooth(1, 0.1f);

    /// <summary>The part that slides.</summary>
    [Field] protected SceneObject? tweenNode;

    private Tween? slide;
    private Tween? maskFade;

    public override void Show()
    {
        base.Show();
        MoveTo(OutsideX);
        Slide(0, 0.45f, EnterCurve, PreShow, PostShow);
        FadeMask(MaskAlpha, 0);
    }

    public override void PostShow()
    {
        base.PostShow();
        MoveTo(0);
    }

    public override void Close()
    {
        base.Close();
        if (!this.Alive())
            return;
        Slide(OutsideX, 0.2f, Curve.Of(Ease.Linear), PreClose, PostClose);
        FadeMask(0, 0.2f);
    }

    public override void PostClose()
    {
        base.PostClose();
        slide?.Kill();
        maskFade?.Kill();
    }

    public override void Pause() => Slide(PausedX, 0.5f, Curve.Of(Ease.Linear), PrePause, PostPause);

    public override void Resume()
    {
        MoveTo(PausedX);
        Slide(0, 0.2f, Curve.Of(Ease.Linear), PreResume, PostResume);
    }

    protected virtual void PrePause() { }

    protected virtual void PostPause() { }

    protected virtual void PreResume() { }

    protected virtual void PostResume() { }

    private void Slide(float toX, float seconds, Curve curve, Action onStart, Action onEnd)
    {
        slide?.Kill();
        slide = Tween.Float(() => tweenNode.Alive() ? tweenNode.LocalPosition.X : toX, MoveTo, toX, seconds)
            .Ease(curve).OwnedBy(this).OnStart(onStart).OnComplete(onEnd);
    }

    private void MoveTo(float x)
    {
        if (tweenNode.Alive())
            tweenNode.LocalPosition = new Vector3(x, tweenNode.LocalPosition.Y, 0);
    }

    private void FadeMask(float alpha, float delay)
    {
        if (!displayMask.Alive())
            return;
        maskFade?.Kill();
        displayMask.Object.SetActive(true);
        maskFade = Tween.Float(() => displayMask.Alpha, value => displayMask.Alpha = value, alpha, 0.3f).Delay(delay).OwnedBy(displayMask)
            .OnComplete(() => displayMask.Object.SetActive(alpha > 0));
    }
}
