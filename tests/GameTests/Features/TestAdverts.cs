using Fablet.Engine;
using Quorvel;

namespace Fablet.GameTests;

/// <summary>There is always an advert, and it ends at once.</summary>
internal sealed class TestAdverts(bool isSeen) : IMonetizationSystem
{
    public void LoadRewardedVideo() { }

    public bool IsRewardedVideoReady() => true;

    public void ShowRewardedVideo(string placementId) => MainThread.Post(() =>
    {
        if (isSeen)
            TamberEventManager.Raise(new GRewardedVideoSuccessEvent());
        else
            TamberEventManager.Raise(new GRewardedVideoCloseWithoutRewardedEvent());
    });

    public void LoadInterstitial() { }

    public bool IsInterstitialReady() => true;

    public void ShowInterstitial(string placementId) => MainThread.Post(static () => TamberEventManager.Raise(new GInterstitialCloseEvent()));
}
