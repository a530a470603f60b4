using Quorvel.UI;

namespace Quorvel;

/// <summary>
/// One advert that brings something: made for its place, given callbacks, then shown once. Exactly one of them is called, and a player
/// who gets none is told so.
/// </summary>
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

    public bool IsReadyForPlacement() => MonetizationUtility.IsReadyForPlacement(Placement);

    public void ClickAd()
    {
        if (!IsReadyForPlacement())
        {
            Fail();
            return;
        }
        TamberEventManager.AddListener<GRewardedVideoSuccessEvent>(OnSuccess);
        TamberEventManager.AddListener<GRewardedVideoFailedEvent>(OnFailed);
        TamberEventManager.AddListener<GRewardedVideoCloseWithoutRewardedEvent>(OnClosed);
        try
        {
            MonetizationUtility.TryShowRewardedVideo(Placement);
        }
        catch (Exception fault)
        {
            Log.Error("[MonetizationRewarded] Error showing ad: " + fault.Message);
            OnFailed(new());
        }
    }

    private void OnSuccess(GRewardedVideoSuccessEvent reward)
    {
        End();
        OnVideoSuccessEvent?.Invoke(reward.Revenue, reward.RevenuePrecision);
    }

    private void OnFailed(GRewardedVideoFailedEvent _)
    {
        End();
        Fail();
    }

    private void Fail()
    {
        OnVideoFailedEvent?.Invoke();
        UIPopCommonWarning.CreateView("WATCH_AD_INTERNET_ERROR", "", "", "", true)?.Open();
    }

    private void OnClosed(GRewardedVideoCloseWithoutRewardedEvent _)
    {
        End();
        OnVideoClosedEvent?.Invoke();
    }

    /// <summary>Whatever comes after the outcome is for somebody else.</summary>
    private void End()
    {
        TamberEventManager.RemoveListener<GRewardedVideoSuccessEvent>(OnSuccess);
        TamberEventManager.RemoveListener<GRewardedVideoFailedEvent>(OnFailed);
        TamberEventManager.RemoveListener<GRewardedVideoCloseWithoutRewardedEvent>(OnClosed);
    }
}
