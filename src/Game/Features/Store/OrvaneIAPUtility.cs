using Quorvel;
using Quorvel.Config;
using Quorvel.UI;

/// <summary>The way to the store's payments. No store is connected: a purchase ends at once, without a charge, and says so.</summary>
public sealed class OrvaneIAPUtility : SimpleSingleton<OrvaneIAPUtility>
{
    /// <summary>The store answers.</summary>
    public bool isSuccessInited => false;

    /// <param name="extra">Travels with the purchase and comes back when it is complete.</param>
    public void ProcessShopPackPayment(EntityStoreInfo.Data? row, PayOrigin origin, Dictionary<string, string> extra) => Refuse();

    public void ProcessShopPackPayment(EntityPackage.Data? row, PayOrigin origin, Dictionary<string, string> extra) => Refuse();

    private static void Refuse()
    {
        TamberEventManager.Raise(FullScreenLock.UnlockEvent);
        UITipCache.Instance.AddTipsDict("STORE_NOT_OPEN");
    }
}
