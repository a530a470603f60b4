using System.Collections;

namespace Quorvel.UI;

/// <summary>The clock of everything that runs for a limited time.</summary>
internal static class Countdown
{
    /// <summary>A routine for the view that shows the time.</summary>
    /// <param name="left">Seconds.</param>
    /// <param name="onEnd">Once, with less than a second left.</param>
    public static IEnumerator Run(Func<long> left, Action show, Action onEnd, float interval = 1)
    {
        while (left() >= 1)
        {
            show();
            yield return Wait.Seconds(interval);
        }
        onEnd();
    }
}
