namespace Quorvel.Purchasing;

/// <summary>What an advert has earned.</summary>
/// <param name="Revenue">Dollars.</param>
public sealed record AdvertInfo(double Revenue, string RevenuePrecision, string NetworkName, string AdUnitIdentifier, string Placement);

/// <summary>Hears how adverts go. Main thread, never inside a call to the network.</summary>
public interface IAdvertListener
{
    void OnLoaded(string unitId);

    void OnLoadFailed(string unitId, string error);

    void OnDisplayed(string unitId);

    void OnDisplayFailed(string unitId, string error);

    void OnRevenuePaid(string unitId, AdvertInfo info);

    void OnReward(string unitId, AdvertInfo? info);

    /// <summary>Closed, by whomever.</summary>
    void OnHidden(string unitId);
}

/// <summary>What the network has to show.</summary>
public enum AdvertSupply
{
    /// <summary>There is no network.</summary>
    None,

    /// <summary>Our own stories.</summary>
    House,

    /// <summary>It is reached and has nothing.</summary>
    Empty,

    /// <summary>What it has can't be shown.</summary>
    Broken,

    /// <summary>It never says what became of an advert.</summary>
    Silent,
}

/// <summary>Stands in for a network of adverts. It has none but for our own stories, and earns nothing.</summary>
public static class DeviceAdverts
{
    private const string HouseName = "House", ConsentAppliesKey = "AdvertsAskFirst";

    private static readonly HashSet<string> loaded = [];

    static DeviceAdverts() => SimpleSingletons.Add(static () =>
    {
        loaded.Clear();
        (Listener, Supply, HasUserConsent, IsInitialized) = (null, AdvertSupply.None, null, false);
    });

    public static AdvertSupply Supply { get; set; }

    /// <summary>
    /// As where the law asks for the player's consent first. Our own adverts know nobody, so they need none: only testers let it apply, on this
    /// device and from the next start on.
    /// </summary>
    public static bool ConsentApplies
    {
        get => Preferences.Has(ConsentAppliesKey);
        set
        {
            if (value)
                Preferences.SetText(ConsentAppliesKey, "True");
            else
                Preferences.Delete(ConsentAppliesKey);
            Preferences.Save();
        }
    }

    public static IAdvertListener? Listener { get; set; }

    public static bool IsInitialized { get; private set; }

    /// <summary>Null: nobody was asked.</summary>
    public static bool? HasUserConsent { get; private set; }

    /// <param name="onInitialized">Whether consent applies, and the country. Never called without a network.</param>
    public static void Initialize(string key, Action<bool, string> onInitialized) => MainThread.Post(() =>
    {
        if (Supply == AdvertSupply.None)
            return;
        IsInitialized = true;
        onInitialized(ConsentApplies, Platform.Current.Country);
    });

    public static void SetHasUserConsent(bool hasConsent) => HasUserConsent = hasConsent;

    public static void Load(string unitId) => MainThread.Post(() =>
    {
        if (Supply is AdvertSupply.None or AdvertSupply.Empty)
        {
            Listener?.OnLoadFailed(unitId, "No fill");
            return;
        }
        loaded.Add(unitId);
        Listener?.OnLoaded(unitId);
    });

    public static bool IsReady(string unitId) => IsInitialized && loaded.Contains(unitId);

    public static void Show(string unitId, bool isRewarded)
    {
        loaded.Remove(unitId);
        if (Supply != AdvertSupply.Silent)
            MainThread.Post(() =>
            {
                if (Supply == AdvertSupply.Broken || !UIPopHouseAdvert.Show(isRewarded, () => Listener?.OnDisplayed(unitId), isSeen => End(unitId, isRewarded && isSeen)))
                    Listener?.OnDisplayFailed(unitId, "The advert can't be shown.");
            });
    }

    private static void End(string unitId, bool isEarned) => MainThread.Post(() =>
    {
        var info = new AdvertInfo(0, "None~", HouseName, unitId, "");
        Listener?.OnRevenuePaid(unitId, info);
        if (isEarned)
            Listener?.OnReward(unitId, info);
        Listener?.OnHidden(unitId);
    });
}
