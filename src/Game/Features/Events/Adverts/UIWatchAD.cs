namespace Quorvel.UI;

/// <summary>The Discover page's row that leads to an advert with a reward.</summary>
public sealed class UIWatchAD : UIDiscoverCell
{
    public void OnWatchADButton()
    {
        if (WindowManager.Instance?.LoadPanel<UIPopWatchADReward>(nameof(UIPopWatchADReward)) is not { } view)
            return;
        view.InitLobbyView(ERewardedAdPosition.Lobby);
        view.Open();
    }
}
