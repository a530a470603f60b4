using Quorvel.UserData;

namespace Quorvel.Analytics;

/// <summary>Starts the attribution service, and learns from it which adverts a player is for.</summary>
public sealed class AdjustInit : Component, IAttributionListener
{
    private const string LogTag = "[AdjustInit]";

    [Field] public string appAndroidToken = "", appIOSToken = "", appFireOSTokens = "";

    static AdjustInit() => SimpleSingletons.Add(static () => (inst, UserTier, IsInitialized) = (null, EAdsLevels.None, false));

    public static AdjustInit? inst { get; private set; }

    /// <summary>By the latest attribution; none before the first.</summary>
    public static EAdsLevels UserTier { get; private set; }

    public static bool IsInitialized { get; private set; }

    /// <summary>After the adverts' own service.</summary>
    public void AdjustInitSDK()
    {
        DeviceAttribution.Start(appAndroidToken, this);
        IsInitialized = true;
    }

    /// <summary>The first tier that a player gets is the player's for good.</summary>
    /// <returns>Whether it was stored now.</returns>
    public static bool TryApplyCachedUserTier()
    {
        var player = PlayerDataManager.Instance;
        if (UserTier == EAdsLevels.None || player.UserTier is not (null or 0) || !player.IsValid())
            return false;
        player.SetUserTier((int)UserTier);
        return true;
    }

    public static EAdsLevels GetUserTier() => UserTier;

    /// <summary>Campaigns bear their tier in their name.</summary>
    public static EAdsLevels DetermineUserTier(Attribution attribution)
    {
        var isOrganic = string.IsNullOrEmpty(attribution.Network) || attribution.Network.Equals("organic", StringComparison.OrdinalIgnoreCase);
        if (isOrganic || string.IsNullOrEmpty(attribution.Campaign))
            return EAdsLevels.Lv0;
        return Is("L4") ? EAdsLevels.Lv4
            : Is("L1") ? EAdsLevels.Lv1
            : Is("L2") ? EAdsLevels.Lv2
            : Is("L3") ? EAdsLevels.Lv3
            : EAdsLevels.Lv0;

        bool Is(string tier) => attribution.Campaign.Contains(tier, StringComparison.OrdinalIgnoreCase);
    }

    public void OnAttributionChangedCallBack(Attribution? attribution)
    {
        LogUtil.Information(LogTag + " OnAttributionChangedCallBack ");
        if (attribution is not null)
            Take(attribution, nameof(OnAttributionChangedCallBack));
    }

    // The answers of the service name the device, and the log may be sent along with feedback: only their messages are written.

    public void OnSessionSuccessCallback(string message)
    {
        LogUtil.Information($"{LogTag} OnSessionSuccessCallback : {message}");
        DeviceAttribution.GetAttribution(static attribution =>
        {
            if (attribution is null)
                LogUtil.Information(LogTag + " Attribution is null");
            else
                Take(attribution, nameof(OnSessionSuccessCallback));
        });
    }

    public void OnSessionFailureCallback(string message) => LogUtil.Information($"{LogTag} OnSessionFailureCallback : {message}");

    public void OnEventSuccessCallback(string message) => LogUtil.Information($"{LogTag} OnEventSuccessCallback : {message}");

    public void OnEventFailureCallback(string message) => LogUtil.Information($"{LogTag} OnEventFailureCallback : {message}");

    /// <summary>The service opens the link itself.</summary>
    public void OnDeferredDeeplinkCallback(string link) => LogUtil.Information($"{LogTag} OnDeferredDeeplinkCallback {OrvaneDeeplinkReceiver.WithoutQuery(link)}");

    protected override void OnCreate()
    {
        inst = this;
        Object.KeepAcrossScenes();
    }

    private static void Take(Attribution attribution, string cause)
    {
        UserTier = DetermineUserTier(attribution);
        if (TryApplyCachedUserTier())
            AnalyticsUtility.UpdateUserProperties();
        LogUtil.Information($"{LogTag} {cause} network : {attribution.Network} / campaign : {attribution.Campaign} / adgroup : {attribution.Adgroup}"
            + $" / trackerName : {attribution.TrackerName} / creative : {attribution.Creative}");
        AnalyticsUtility.UpdateAdjustInfoProperty(attribution);
    }
}
