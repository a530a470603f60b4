using Quorvel;
using Quorvel.UI;

/// <summary>Taps in the place of a reader who lets the story turn its pages.</summary>
internal sealed class AutoPlayTimer(SceneObject view)
{
    private const float SecondsBetweenLooks = 0.2f;

    private Tween? timer;

    /// <summary>A window or the reader's things over the story: nobody reads it now.</summary>
    private static bool IsCovered => WindowManager.Instance?.Popup is not null || SubviewManager.Instance?.Popup is not null || UIBesideTitle.ShowsThings;

    /// <summary>Whoever closes a window over the page has all the time for it.</summary>
    public void Start(Action tap)
    {
        Stop();
        timer = IsCovered ? Tweens.Call(SecondsBetweenLooks, () => Start(tap)).OwnedBy(view)
            : Tweens.Call(DialogBoxSettings.Current.AutoPlayDelay, () =>
            {
                if (IsCovered)
                    Start(tap);
                else
                    tap();
            }).OwnedBy(view);
    }

    public void Stop()
    {
        timer?.Kill();
        timer = null;
    }
}
