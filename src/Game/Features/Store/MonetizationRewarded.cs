using Quorvel;

/// <summary>One advert that brings something: made for its place, given callbacks, then shown once. Exactly one of them is called, later.</summary>
public sealed class MonetizationRewarded
{
    private MonetizationRewarded(EPlacement placement) => Placement = placement;

    public EPlacement Placement { get; }

    /// <summary>Seen to its end: what it earned, and how exactly that is known.</summary>
    public event Action<double, string>? OnVideoSuccessEvent;

    /// <summary>Closed before its end.</summary>
    public event Action? OnVideoClosedEvent;

    public event Action? OnVideoFailedEvent;

    public static MonetizationRewarded Create(EPlacement placement) => new(placement);

    public void ClickAd() => MainThread.Post(() =>
    {
        var player = MonetizationUtility.PlayAdvert;
        if (player is null || !MonetizationUtility.IsReadyForPlacement(Placement))
            OnVideoFailedEvent?.Invoke();
        else if (player(Placement))
            OnVideoSuccessEvent?.Invoke(0, "");
        else
            OnVideoClosedEvent?.Invoke();
    });
}
