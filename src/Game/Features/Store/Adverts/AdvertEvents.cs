namespace Quorvel;

// How an advert goes. Callers use a request, which turns them into one outcome.

public sealed class GRewardedVideoOpenEvent : TamberGameEvent;

/// <summary>The player has earned the reward.</summary>
/// <param name="revenue">Dollars.</param>
public sealed class GRewardedVideoSuccessEvent(double revenue = 0, string revenuePrecision = "None~") : TamberGameEvent
{
    public readonly double Revenue = revenue;
    public readonly string RevenuePrecision = revenuePrecision;
}

public sealed class GRewardedVideoCloseEvent : TamberGameEvent;

/// <summary>Closed, and no reward came with it.</summary>
public sealed class GRewardedVideoCloseWithoutRewardedEvent : TamberGameEvent;

public sealed class GRewardedVideoFailedEvent : TamberGameEvent;

public sealed class GInterstitialOpenEvent : TamberGameEvent;

public sealed class GInterstitialCloseEvent : TamberGameEvent;

public sealed class GInterstitialFailedEvent : TamberGameEvent;
