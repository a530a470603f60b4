using System.Collections;

namespace Quorvel.Analytics;

/// <summary>The question whether the player may be followed across programs. This platform doesn't ask it.</summary>
public static class IOSATTManager
{
    private static bool isATTAvailable;
    private static bool? advertiserTrackingEnabledResult;

    public static IEnumerator TryOpenIOSATT()
    {
        (isATTAvailable, advertiserTrackingEnabledResult) = (false, null);
        yield return Wait.NextFrame;
    }

    /// <returns>Whether the player was asked and has answered.</returns>
    public static bool TryGetAdvertiserTrackingEnabled(out bool enabled)
    {
        enabled = advertiserTrackingEnabledResult == true;
        return isATTAvailable && advertiserTrackingEnabledResult is not null;
    }
}
