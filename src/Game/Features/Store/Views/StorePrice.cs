namespace Quorvel.UI;

/// <summary>Prices come from the store, in the player's currency. Until it answers there are none.</summary>
internal static class StorePrice
{
    private static string Missing => GameServerAddress.IsShared ? "PRICING_NONE" : "PRICING_LOADING";

    /// <summary>The price alone.</summary>
    public static void Show(UITextLocalization label, string channelProductId)
    {
        label.AsItIs = OrvaneIAPUtility.Instance.isSuccessInited;
        label.text = label.AsItIs ? OrvaneIAPUtility.Instance.GetLocalizedPrice(channelProductId).Text : Missing;
    }

    /// <param name="textId">Has places for PRICEUNIT and PRICE.</param>
    /// <param name="isAbovePrice">Another label has the price: where nothing is sold, that one says so.</param>
    public static void Show(UITextLocalization label, string channelProductId, string textId, bool isAbovePrice = false)
    {
        if (OrvaneIAPUtility.Instance.isSuccessInited)
        {
            // The store's text has the currency already.
            label.SetParam("PRICEUNIT", "");
            label.SetParam("PRICE", OrvaneIAPUtility.Instance.GetLocalizedPrice(channelProductId).Text);
        }
        label.text = OrvaneIAPUtility.Instance.isSuccessInited || (isAbovePrice && GameServerAddress.IsShared) ? textId : Missing;
    }
}
