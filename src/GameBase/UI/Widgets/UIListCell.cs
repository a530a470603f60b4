namespace Quorvel.UI;

/// <summary>A row of a list that comes in after the one above.</summary>
public abstract class UIListCell : Component
{
    private const string IN_ANIM_NAME = "in", IDLE2_ANIM_NAME = "idle2", WaitState = "wait";

    [Field] protected Animator? Anim;

    /// <param name="delay">Seconds.</param>
    public Sequence ShowInAnim(float delay)
    {
        Play(WaitState);
        return new Sequence().For(Object).InsertCallback(delay, () => Play(IN_ANIM_NAME));
    }

    /// <summary>Simply there.</summary>
    public void ShowIdle2Anim() => Play(IDLE2_ANIM_NAME);

    private void Play(string state)
    {
        if (Anim.Alive() && Object.ActiveInHierarchy)
            Anim.Play(state);
    }
}
