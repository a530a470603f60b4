using Quorvel;
using Quorvel.Config;
using Quorvel.Purchasing;
using Quorvel.UI;
using Server.Models;
using Server.Models.Data;

namespace Fablet.GameTests.Features;

public sealed class PriceTests : IDisposable
{
    private readonly LobbyScreen screen = new();

    public PriceTests() => DeviceStore.Sign = TestServer.SignPurchase;

    public void Dispose()
    {
        DeviceStore.Sign = null;
        screen.Dispose();
    }

    /// <summary>However long they are, on the goods and on the offers.</summary>
    [Theory]
    [InlineData("GB", "en-GB", 99, "£0.79")]
    [InlineData("FR", "fr-FR", 99, "0,99 €")]
    [InlineData("JP", "en", 800, "¥1,200")]
    [InlineData("ID", "id-ID", 999_999, "Rp159.999.840,00")]
    [InlineData("ZZ", "en", 100, "$1.00")]
    public void PricesAreInTheMoneyOfTheCountry(string country, string language, int cents, string price)
    {
        (screen.World.Device.DeviceCountry, screen.World.Device.DeviceLanguage) = (country, language);
        foreach (var row in DataEntityManager.Instance.GetStoreInfoList().Values)
            row.PriceUSD = cents;
        GameWorld.LogIn(new SimplePlayerModel { UserId = 37 });
        OrvaneIAPUtility.Instance.Touch();
        screen.World.WaitUntil(static () => OrvaneIAPUtility.Instance.isSuccessInited);
        UIPopStore.OpenAt(Item.Diamond);
        screen.Run(0.5f);
        screen.Save("prices_" + country);
        Assert.Equal(price, OrvaneIAPUtility.Instance.GetLocalizedPrice(DataEntityManager.Instance.GetStoreInfoList().Values.First()).Text.Replace('\u00A0', ' ').Replace('\u202F', ' '));
    }
}
