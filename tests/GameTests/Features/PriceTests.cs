using Fablet.Engine;
using Quorvel.Config;
using Quorvel.Purchasing;
using Quorvel.UI;
using Quorvel.UserData;
using Server.Models.Data;

namespace Fablet.GameTests;

public sealed class PriceTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public PriceTests() => DeviceStore.Sign = TestServer.SignPurchase;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    /// <summary>However long they are.</summary>
    [Theory]
    [InlineData("GB", ELanguageCode.En, 1, "£0.01")]
    [InlineData("GB", ELanguageCode.En, 1_234_567_000, "£9,876,536.00")]
    [InlineData("FR", ELanguageCode.Fr, 1, "0,01 €")]
    [InlineData("FR", ELanguageCode.Fr, 123_456_700, "1 234 567,00 €")]
    [InlineData("JP", ELanguageCode.En, 5, "¥8")]
    [InlineData("JP", ELanguageCode.En, 666_666_600, "¥999,999,900")]
    [InlineData("ZZ", ELanguageCode.En, 100, "$1.00")]
    [InlineData("US", ELanguageCode.Fr, 100, "1,00 $US")]
    public void PricesAreInTheMoneyOfTheCountryAndTheWordsOfTheGame(string country, ELanguageCode language, int cents, string price)
    {
        screen.World.Device.DeviceCountry = country;
        foreach (var row in DataEntityManager.Instance.GetStoreInfoList().Values)
            row.PriceUSD = cents;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 37 });
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        // The store stays when the player chooses another language.
        UserDataManager.Instance.ChangeLanguageCode((int)language, isRefresh: false);
        UIPopStore.OpenAt(Item.Diamond);
        screen.Run(0.5f);
        screen.Save($"prices_{country}_{cents}");
        Assert.All(Scenes.FindAll<UIStoreNormalPackage>().Select(static cell => cell.Object.FindDeep("Buy")!.GetInChildren<Label>()!), static label => Assert.Equal(1, label.CountLines(label.Text)));
        Assert.Equal(price, OrvaneIAPUtility.Instance.GetLocalizedPrice(DataEntityManager.Instance.GetStoreInfoList().Values.First()).Text.Replace('\u00A0', ' ').Replace('\u202F', ' '));
    }

    [Fact]
    public void TheRulesOfThePassNameAPriceThatComesLate()
    {
        GameWorld.LogIn(new SimplePlayerModel { UserId = 37 });
        var rules = WindowManager.Instance!.LoadPanel<UIPopReadingRewardTip>(nameof(UIPopReadingRewardTip))!;
        rules.Open();
        Assert.False(OrvaneIAPUtility.Instance.isSuccessInited);
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        screen.Run(0.5f);
        screen.Save("reading_pass_rules_late");
        Assert.StartsWith("for £", rules.Object.FindDeep("Price")!.Get<Label>()!.Text);
    }
}
