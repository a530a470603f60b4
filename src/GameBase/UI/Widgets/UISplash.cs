using System.Collections;

namespace Quorvel.UI;

/// <summary>Part of a splash screen, which plays all of them in its own order.</summary>
public abstract class UISplash : Component
{
    /// <summary>The owner starts it, and may wait for its end.</summary>
    public abstract IEnumerator Splash();
}

/// <summary>A logo that comes, stays and goes.</summary>
public sealed class UISplashGameLogo : UISplash
{
    [Field] private CanvasGroup canvasGroup = null!;
    [Field] private float fadeInBeginValue, fadeInDuration = 0.5f, stayDuration = 1, fadeOutEndValue, fadeOutDuration = 0.5f;

    public override IEnumerator Splash()
    {
        canvasGroup.Alpha = fadeInBeginValue;
        canvasGroup.FadeTo(1, fadeInDuration).OwnedBy(this);
        while (canvasGroup.Alpha < 1)
            yield return Wait.NextFrame;
        yield return Wait.Seconds(stayDuration);
        canvasGroup.FadeTo(fadeOutEndValue, fadeOutDuration).OwnedBy(this);
        while (canvasGroup.Alpha > fadeOutEndValue)
            yield return Wait.NextFrame;
        Object.SetActive(false);
    }
}
