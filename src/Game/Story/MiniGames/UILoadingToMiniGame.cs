/// <summary>A curtain that falls and rises between the story and a game. What changes behind it changes while it is down.</summary>
public sealed class UILoadingToMiniGame : Component
{
    private Action? callBack;

    public void Register(Action call) => callBack = call;

    /// <summary>Runs the change behind the curtain; at once when there is none.</summary>
    public static void Cover(Action change)
    {
        if (WindowManager.Instance?.LoadPanel<UILoadingToMiniGame>("LoadingToMiniGame") is not { } curtain)
        {
            change();
            return;
        }
        curtain.Register(change);
        curtain.Object.SetActive(true);
    }

    // Called by the animation.

    public void OnAnimHalf() => callBack?.Invoke();

    public void OnAnimOver() => Object.Destroy();
}
