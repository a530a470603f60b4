using System.Numerics;

namespace Quorvel.UI;

/// <summary>
/// A view that slides in from the right and out again. A template can put its own tweens in place of the slides: those with the ids "Show",
/// "Close", "Pause" and "Resume" on the sliding part. A tween that is wanted and missing counts as ended, so that no view stays behind.
/// </summary>
public abstract class UITweenAnimationView : UIBaseAnimationView
{
    private const float OutsideX = 1200;
    private const float PausedX = -300;
    private const float MaskAlpha = 0.65f;
    private static readonly Curve EnterCurve = new Curve((0, 0), (0.4f, 0.8f), (1, 1)).Smooth(1, 0.1f);

    /// <summary>The part that slides.</summary>
    [Field] protected SceneObject? tweenNode;

    [Field] private bool useDefaultEnterTween = true;
    [Field] private bool useDefaultCloseTween = true;
    [Field] private bool useDefaultPauseTween = true;
    [Field] private bool useDefaultResumeTween = true;

    /// <summary>Those that stand elsewhere than on the sliding part.</summary>
    [Field] private TweenAnimation? enterTweenAnimation, closeTweenAnimation, pauseTweenAnimation, resumeTweenAnimation;

    private List<TweenAnimation> templateTweens = [];
    private Tween? slide, entry;
    private Tween? maskFade;

    protected override void OnCreate()
    {
        base.OnCreate();
        templateTweens = [.. new[] { enterTweenAnimation, closeTweenAnimation, pauseTweenAnimation, resumeTweenAnimation }.OfType<TweenAnimation>()
            .Concat(tweenNode.Alive() ? tweenNode.GetAll<TweenAnimation>() : []).DistinctBy(static tween => tween.Id)];
        foreach (var tween in templateTweens)
        {
            var (onStart, onEnd) = HooksOf(tween.Id);
            tween.Started.AddListener(onStart);
            tween.Completed.AddListener(onEnd);
        }
    }

    public override void Show()
    {
        base.Show();
        if (useDefaultEnterTween)
            MoveTo(OutsideX);
        Move("Show", useDefaultEnterTween, 0, 0.45f, EnterCurve);
        entry = slide;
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
        Move("Close", useDefaultCloseTween, OutsideX, 0.2f, Curve.Of(Ease.Linear));
        FadeMask(0, 0.2f);
    }

    public override void PostClose()
    {
        base.PostClose();
        slide?.Kill();
        maskFade?.Kill();
        templateTweens.ForEach(static tween => tween.Kill());
    }

    public override void Pause()
    {
        // Covered while it still came in: it has come all the same, and must take taps when it is back.
        if (entry is { IsActive: true })
            PostShow();
        Move("Pause", useDefaultPauseTween, PausedX, 0.5f, Curve.Of(Ease.Linear));
    }

    public override void Resume()
    {
        if (useDefaultResumeTween)
            MoveTo(PausedX);
        Move("Resume", useDefaultResumeTween, 0, 0.2f, Curve.Of(Ease.Linear));
    }

    protected virtual void PrePause() { }

    protected virtual void PostPause() { }

    protected virtual void PreResume() { }

    protected virtual void PostResume() { }

    private (Action OnStart, Action OnEnd) HooksOf(string transition) => transition switch
    {
        "Show" => (PreShow, PostShow),
        "Close" => (PreClose, PostClose),
        "Pause" => (PrePause, PostPause),
        "Resume" => (PreResume, PostResume),
        _ => (static () => { }, static () => { }),
    };

    private void Move(string transition, bool slides, float toX, float seconds, Curve curve)
    {
        var (onStart, onEnd) = HooksOf(transition);
        slide?.Kill();
        if (slides)
            slide = Tween.Float(() => tweenNode.Alive() ? tweenNode.LocalPosition.X : toX, MoveTo, toX, seconds)
                .Ease(curve).OwnedBy(this).OnStart(onStart).OnComplete(onEnd);
        else if (templateTweens.Find(tween => tween.Id == transition) is { } own)
            own.Restart(transition);
        else
        {
            onStart();
            onEnd();
        }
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
