public static class AnimatorUtility
{
    /// <summary>Seconds; 0 when there is no such clip.</summary>
    public static float GetClipLength(Animator? animator, string? animationName) =>
        animator.Alive() && !string.IsNullOrEmpty(animationName) ? animator.GetClipLength(animationName) : 0;
}

public static class MethodWrapper
{
    /// <summary>Nothing happens without an object or an animator on it.</summary>
    public static void AnimatorPlay(SceneObject? go, string name, int layer = -1, float normalizedTime = 0)
    {
        if (go.Alive() && go.Get<Animator>() is { } animator)
            animator.Play(name, layer, normalizedTime);
    }

    public static void AnimatorPlayDirectly(Animator? animator, string name)
    {
        if (animator.Alive())
            animator.Play(name, -1, 0);
    }
}
