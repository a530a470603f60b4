namespace Quorvel.UI;

/// <summary>
/// A view whose transitions are states of an animator. The entry state is the default one; its end calls <see cref="UIBaseAnimationView.PostShow"/>,
/// the end of "out" calls <see cref="UIBaseAnimationView.PostClose"/>.
/// </summary>
public abstract class UIOrvaneAnimView : UIBaseAnimationView
{
    private const string OUT = "out";

    /// <summary>The one on the view's own object when the template names none.</summary>
    [Field] protected Animator? animator;

    [Field] protected Animator? maskAnimator;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (!animator.Alive())
            animator = Get<Animator>();
    }

    public override void Show()
    {
        base.Show();
        if (!animator.Alive())
            PostShow();
    }

    public override void Close()
    {
        base.Close();
        if (!this.Alive())
            return;
        if (maskAnimator.Alive())
            maskAnimator.Play(OUT);
        if (animator.Alive() && me.ActiveInHierarchy)
            animator.Play(OUT);
        else
            PostClose();
    }

    public override void Pause()
    {
        base.Pause();
        if (animator.Alive())
            animator.Play("pause");
    }

    public override void Resume()
    {
        base.Resume();
        if (animator.Alive())
            animator.Play("resume");
    }
}
