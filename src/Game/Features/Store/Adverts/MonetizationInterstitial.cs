namespace Quorvel;

/// <summary>One advert between two screens: made for its place, given callbacks, then shown once. Exactly one of them is called.</summary>
public sealed class MonetizationInterstitial
{
    private MonetizationInterstitial(EPlacement placement) => Placement = placement;

    public EPlacement Placement { get; }

    public event Action? OnVideoClosedEvent;

    public event Action? OnVideoFailedEvent;

    public static MonetizationInterstitial Create(EPlacement placement) => new(placement);

    public bool IsReadyForPlacement() => MonetizationUtility.IsReadyForPlacement(Placement);

    /// <summary>Without an advert to show, it fails at once.</summary>
    public void ClickAd()
    {
        if (!IsReadyForPlacement())
        {
            OnVideoFailedEvent?.Invoke();
            return;
        }
        TamberEventManager.AddListener<GInterstitialCloseEvent>(OnClosed);
        TamberEventManager.AddListener<GInterstitialFailedEvent>(OnFailed);
        try
        {
            MonetizationUtility.TryShowInterstitial(Placement);
        }
        catch (Exception fault)
        {
            Log.Error("[MonetizationInterstitial] Error showing ad: " + fault.Message);
            OnFailed(new());
        }
    }

    private void OnClosed(GInterstitialCloseEvent _)
    {
        End();
        OnVideoClosedEvent?.Invoke();
    }

    private void OnFailed(GInterstitialFailedEvent _)
    {
        End();
        OnVideoFailedEvent?.Invoke();
    }

    private void End()
    {
        TamberEventManager.RemoveListener<GInterstitialCloseEvent>(OnClosed);
        TamberEventManager.RemoveListener<GInterstitialFailedEvent>(OnFailed);
    }
}
