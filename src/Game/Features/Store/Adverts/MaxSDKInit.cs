using System.Collections;
using Quorvel.Purchasing;

namespace Quorvel;

/// <summary>
/// Starts the advert service. Where the law asks for it, everything behind waits for the player's consent: only then are the first adverts
/// loaded.
/// </summary>
public sealed class MaxSDKInit : RuntimeSingleton<MaxSDKInit>
{
    private const string LogTag = "[MaxSDKInit]";

    [Field] private string SDKKey = "", AndroidRewardedVideoAdUnitID = "", AndroidInterstitialAdUnitID = "";

    /// <summary>Adverts are being loaded.</summary>
    public bool Inited { get; private set; }

    public static bool IsInitialized() => DeviceAdverts.IsInitialized;

    public void InitSDK() => DeviceAdverts.Initialize(SDKKey, OnMaxInited);

    private void OnMaxInited(bool consentApplies, string country)
    {
        Log.Info($"{LogTag} OnMaxInited sdkConfiguration : {(consentApplies ? "Applies" : "DoesNotApply")} {country}");
        if (!consentApplies)
        {
            StartServices();
            return;
        }
        MonetizationPolicyControl.TryCheckGDPR();
        StartRoutine(crWaitForPolicy(StartServices));
    }

    /// <summary>Until the player has answered.</summary>
    public IEnumerator crWaitForPolicy(Action waitCall)
    {
        while (MonetizationPolicyControl.Consent is null)
            yield return Wait.NextFrame;
        Log.Info($"{LogTag} GDPR Consent: {MonetizationPolicyControl.Consent}");
        DeviceAdverts.SetHasUserConsent(MonetizationPolicyControl.Consent.Value);
        waitCall();
    }

    private void StartServices()
    {
        AdjustInit.inst?.AdjustInitSDK();
        FacebookInit.EnsureFacebookInitialized(() =>
        {
            MaxSDKWrapper.Instance.RegisterCallbacks(AndroidRewardedVideoAdUnitID, AndroidInterstitialAdUnitID);
            Inited = true;
        });
    }
}
