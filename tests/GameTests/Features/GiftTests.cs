using Fablet.Engine;
using Quorvel;
using Quorvel.Config;
using Quorvel.CoreUtil;
using Quorvel.UI;
using Quorvel.UserData;

namespace Fablet.GameTests.Features;

/// <summary>Gifts for coming back, with the project's own tables and views.</summary>
public sealed class GiftTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    private static PlayerDataManager Player => PlayerDataManager.Instance;

    public void Dispose()
    {
        MonetizationUtility.PlayAdvert = null;
        screen.Dispose();
    }

    [Fact]
    public void OneTapTakesAllDaysThatWereReached()
    {
        Player.TotalLoginDays = 3;
        Open<UIPopNewHandDayReward>();
        screen.Run(0.8f);
        screen.Save("first_days");
        screen.Tap<UIPopNewHandDayReward>("Claim");
        screen.Run(0.3f);
        Assert.Equal(3, Player.FirstSevenDaysRewardClaimedDay);
        screen.Run(2);
        for (var day = 1; day <= 3; day++)
        {
            screen.Tap<UIPopCommonReward>("Collect");
            screen.Run(1);
        }
        Assert.Null(Scenes.FindFirst<SevenDayPopup>());
        Assert.Null(Scenes.FindFirst<UIPopCommonReward>());
        Open<UIPopNewHandDayReward>();
        screen.Run(0.8f);
        screen.Save("first_days_taken");
        Assert.False(Scenes.FindFirst<UIPopNewHandDayReward>()!.Object.FindDeep("Claim")!.ActiveSelf);
    }

    [Fact]
    public void AnAdvertPaysOnceAndOnlyWhenItWasSeen()
    {
        MonetizationUtility.Placements.Add(EPlacement.VIPDoubleLobby);
        var before = Player.DecentHat;
        foreach (var isSeen in (bool[])[false, true])
        {
            MonetizationUtility.PlayAdvert = _ => isSeen;
            var view = WindowManager.Instance!.LoadPanel<UIPopWatchADReward>(nameof(UIPopWatchADReward))!;
            view.InitLobbyView(ERewardedAdPosition.Lobby);
            view.Open();
            screen.Run(0.4f);
            screen.Save("advert");
            screen.Tap<UIPopWatchADReward>("Claim");
            view.OnClaimButton();
            screen.Run(0.5f);
            Assert.Equal(before + (isSeen ? AdvertisementManager.GetLobbyAdReward() : 0), Player.DecentHat);
        }
        Assert.Equal(1, Player.DailyWatchAdCount);
        Assert.False(AdvertisementManager.IsShowLobbyAd());
    }

    private static void Open<T>() where T : UIBaseAnimationView => WindowManager.Instance!.LoadPanel<T>(typeof(T).Name)!.Open();
}
