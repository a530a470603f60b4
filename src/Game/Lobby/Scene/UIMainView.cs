namespace Quorvel.UI;

/// <summary>What slides out when a page covers the lobby.</summary>
public sealed class UIMainView : Component
{
    private TweenAnimation? inAnim, outAnim;

    public void In() => inAnim?.Restart("In");

    public void Out() => outAnim?.Restart("Out");

    protected override void OnCreate()
    {
        if (Object.GetAll<TweenAnimation>().ToArray() is not [var first, var second])
            return;
        (inAnim, outAnim) = (first, second);
        inAnim.Completed.AddListener(() => Object.LocalPosition = default);
    }
}
