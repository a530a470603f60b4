using System.Collections;
using Quorvel.Purchasing;

namespace Quorvel;

/// <summary>Where the adverts' waits run.</summary>
public sealed class MonetizationMono : Singleton<MonetizationMono>;

/// <summary>
/// Keeps one advert of each kind loaded and tells the game how each one goes. A load that fails is tried again, a little later each time.
/// Until the advert service has started there are none.
/// </summary>
public sealed class MaxSDKWrapper : SimpleSingleton<MaxSDKWrapper>, IMonetizationSystem, IAdvertListener
{
    private const string LogTag = "[MaxSDKWrapper]";
    private const int LongestDelay = 6;

    // Seconds: a reward may come after the end of its advert, and whoever waits for an advert doesn't wait for ever.
    private const float UntilReward = 0.1f, UntilDisplayed = 10;

    private readonly Unit rewarded = new(), interstitial = new();

    /// <summary>An advert was asked for and hasn't ended.</summary>
    public bool IsInPlayingMode { get; private set; }

    public static IMonetizationSystem IMe => Instance;

    public bool IsLoadingRewardedVideo => rewarded.IsLoading;

    public bool IsLoadingInterstitial => interstitial.IsLoading;

    public string RewardedVideoAdUnitID => rewarded.Id;

    public string InterstitialAdUnitID => interstitial.Id;

    private static MonetizationMono Mono => MonetizationMono.Instance;

    /// <summary>Seconds: 2, 4, 8 … 64.</summary>
    /// <param name="attempt">From 1.</param>
    public static float GetRetryDelay(int attempt) => 1 << Math.Min(attempt, LongestDelay);

    /// <summary>The service has started and the player's consent is known.</summary>
    public void RegisterCallbacks(string rewardedUnitId, string interstitialUnitId)
    {
        (rewarded.Id, interstitial.Id) = (rewardedUnitId, interstitialUnitId);
        DeviceAdverts.Listener = this;
        LoadRewardedVideo();
        LoadInterstitial();
    }

    public void LoadRewardedVideo() => rewarded.Load();

    public bool IsRewardedVideoReady() => rewarded.IsReady;

    public void ShowRewardedVideo(string placementId) => Show(rewarded);

    public void LoadInterstitial() => interstitial.Load();

    public bool IsInterstitialReady() => interstitial.IsReady;

    public void ShowInterstitial(string placementId) => Show(interstitial);

    public override void Destroy()
    {
        if (DeviceAdverts.Listener == this)
            DeviceAdverts.Listener = null;
        base.Destroy();
    }

    void IAdvertListener.OnLoaded(string unitId) => (Find(unitId).IsLoading, Find(unitId).Attempts) = (false, 0);

    void IAdvertListener.OnLoadFailed(string unitId, string error)
    {
        var unit = Find(unitId);
        unit.IsLoading = false;
        Log.Warning($"{LogTag} AdLoadFailedEvent({unitId}) {error}");
        Reload(unit, GetRetryDelay(++unit.Attempts));
    }

    void IAdvertListener.OnDisplayed(string unitId)
    {
        var unit = Find(unitId);
        unit.IsAwaited = false;
        if (unit == rewarded)
            TamberEventManager.Raise(new GRewardedVideoOpenEvent());
        else
            TamberEventManager.Raise(new GInterstitialOpenEvent());
    }

    void IAdvertListener.OnDisplayFailed(string unitId, string error) => Fail(Find(unitId), error);

    void IAdvertListener.OnRevenuePaid(string unitId, AdvertInfo info) => ADAnalyticsWrapper.Instance.TrackAdRevenueEvent(unitId, info);

    void IAdvertListener.OnReward(string unitId, AdvertInfo? info)
    {
        rewarded.HasPaid = true;
        if (info is null)
            Log.Error(LogTag + " OnRewardedAdReceivedRewardEvent: AdInfo Null!");
        TamberEventManager.Raise(info is null ? new GRewardedVideoSuccessEvent() : new GRewardedVideoSuccessEvent(info.Revenue, info.RevenuePrecision));
    }

    void IAdvertListener.OnHidden(string unitId)
    {
        var unit = Find(unitId);
        IsInPlayingMode = false;
        if (unit == rewarded)
        {
            TamberEventManager.Raise(new GRewardedVideoCloseEvent());
            Mono.StartRoutine(EnumRewardedVideoAdClosedEvent());
        }
        else
            TamberEventManager.Raise(new GInterstitialCloseEvent());
        Reload(unit, 0);
    }

    private Unit Find(string unitId) => unitId == rewarded.Id ? rewarded : interstitial;

    private void Show(Unit unit)
    {
        (IsInPlayingMode, unit.HasPaid, unit.IsAwaited) = (true, false, true);
        Mono.StartRoutine(GiveUp(unit));
        DeviceAdverts.Show(unit.Id, unit == rewarded);
    }

    private IEnumerator GiveUp(Unit unit)
    {
        var end = Time.RealNow + UntilDisplayed;
        while (unit.IsAwaited && Time.RealNow < end)
            yield return Wait.NextFrame;
        if (unit.IsAwaited)
            Fail(unit, "The network doesn't answer.");
    }

    private void Fail(Unit unit, string error)
    {
        (IsInPlayingMode, unit.IsAwaited) = (false, false);
        Log.Warning($"{LogTag} AdFailedToDisplayEvent({unit.Id}) {error}");
        if (unit == rewarded)
            TamberEventManager.Raise(new GRewardedVideoFailedEvent());
        else
            TamberEventManager.Raise(new GInterstitialFailedEvent());
        Reload(unit, 0);
    }

    /// <summary>Loads the next one, once nothing plays any more.</summary>
    /// <param name="delay">Seconds.</param>
    public IEnumerator CrLoadRewardedVideo(float delay) => CrLoad(rewarded, delay);

    /// <inheritdoc cref="CrLoadRewardedVideo"/>
    public IEnumerator CrLoadInterstitial(float delay) => CrLoad(interstitial, delay);

    public IEnumerator EnumRewardedVideoAdClosedEvent()
    {
        yield return Wait.Seconds(UntilReward);
        if (!rewarded.HasPaid)
            TamberEventManager.Raise(new GRewardedVideoCloseWithoutRewardedEvent());
    }

    private void Reload(Unit unit, float delay) => Mono.StartRoutine(unit == rewarded ? CrLoadRewardedVideo(delay) : CrLoadInterstitial(delay));

    private IEnumerator CrLoad(Unit unit, float delay)
    {
        yield return Wait.Seconds(delay);
        while (IsInPlayingMode || unit.IsLoading)
            yield return Wait.NextFrame;
        if (!unit.IsReady)
            unit.Load();
    }

    /// <summary>A kind of advert, of which one is kept ready.</summary>
    private sealed class Unit
    {
        public string Id = "";
        public int Attempts;
        public bool IsLoading;

        /// <summary>Shown, and the network hasn't said so yet.</summary>
        public bool IsAwaited;

        /// <summary>The one on screen has brought its reward.</summary>
        public bool HasPaid;

        public bool IsReady => Id.Length > 0 && DeviceAdverts.IsReady(Id);

        public void Load()
        {
            IsLoading = true;
            DeviceAdverts.Load(Id);
        }
    }
}
