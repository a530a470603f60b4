/// <summary>Where in the game an advert is shown.</summary>
public enum EPlacement : byte
{
    DefaultLobby = 1,
    DefaultChapter,
    VIPDoubleLobby,
    VIPDoubleChapter,
    VIPDoubleRecover,
    EnterStory,
    FinishChapter,
    Discount50Choice,
    PaidToFreeChoice,
    GetKeys,
    ExchangeCoins,
    Count,
    None = 255,
}

/// <summary>One advert between two screens: made for its place, given callbacks, then shown once.</summary>
public sealed class MonetizationInterstitial
{
    private MonetizationInterstitial(EPlacement placement) => Placement = placement;

    public EPlacement Placement { get; }

    public event Action? OnVideoClosedEvent;

    public event Action? OnVideoFailedEvent;

    public static MonetizationInterstitial Create(EPlacement placement) => new(placement);

    /// <summary>Adverts have no service yet.</summary>
    public bool IsReadyForPlacement() => false;

    /// <summary>Without an advert to show, it fails at once.</summary>
    public void ClickAd()
    {
        if (IsReadyForPlacement())
            OnVideoClosedEvent?.Invoke();
        else
            OnVideoFailedEvent?.Invoke();
    }
}
