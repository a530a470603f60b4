using System.Globalization;
using Quorvel.CoreUtil;
using Quorvel.Scene;
using Quorvel.UI;

namespace Quorvel;

public enum EPolicyType
{
    None = -1,
    GDPR,
    CCPA,
}

/// <summary>
/// Asks the player whether adverts may know him, where the law wants that. The board stands over the loading screen; when the service answers
/// later, it waits for the lobby. The answer is kept on this device.
/// </summary>
public sealed class MonetizationPolicyControl : Component
{
    public const string GDPR_Consent_Key = "GDPR_Consent_FCK", CCPA_Consent_Key = "CCPA_Consent_FCK";

    private const string Template = "UICanvasPolicy", EuropeanCurrencyCode = "EUR";

    private static readonly string[] EuropeanUnionRegionCodes =
    [
        "AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE",
    ];

    private static List<string>? regionCodes;
    private static bool? _consent;

    /// <summary>Without one the policy opens in the game itself.</summary>
    [Field] private string PrivatePolicyUrl = "";

    [Field] private SceneObject RequestBoard = null!;

    /// <summary>One for each purpose.</summary>
    [Field] private List<Toggle> SubOptionToggles = [];

    [Field] private Button CloseButton = null!, AgreeButton = null!;

    static MonetizationPolicyControl() => SimpleSingletons.Add(static () =>
        (WaitForShowDialog, IsOpening, _consent, PolicyType) = (false, false, null, EPolicyType.None));

    /// <summary>The board is due and waits for the lobby.</summary>
    public static bool WaitForShowDialog { get; private set; }

    public static bool IsOpening { get; private set; }

    public static EPolicyType PolicyType { get; private set; } = EPolicyType.None;

    /// <summary>Null until it is known. An answer to the open question is kept.</summary>
    public static bool? Consent
    {
        get => _consent;
        set
        {
            _consent = value;
            if (value is null || PolicyType == EPolicyType.None)
                return;
            Preferences.SetText(PolicyType == EPolicyType.GDPR ? GDPR_Consent_Key : CCPA_Consent_Key, $"{value}");
            Preferences.Save();
        }
    }

    /// <summary>Of all countries that this machine knows.</summary>
    public static List<string> FullRegionCodes =>
        regionCodes ??= [.. CultureInfo.GetCultures(CultureTypes.SpecificCultures)
            .Select(static culture => new RegionInfo(culture.Name).TwoLetterISORegionName).Distinct()];

    /// <summary>Takes the answer of an earlier run, or asks.</summary>
    public static bool TryCheckGDPR()
    {
        WaitForShowDialog = false;
        if (Preferences.GetText(GDPR_Consent_Key) is { Length: > 0 } answer)
        {
            Consent = answer == "True";
            return true;
        }
        PolicyType = EPolicyType.GDPR;
        if (OrvaneSceneDirector.Instance.CurSceneType == ESceneType.Loading)
            OpenRequestBoard();
        else
            WaitForShowDialog = true;
        return true;
    }

    /// <summary>In the lobby: the question that came too late for the loading screen.</summary>
    public static void TryShowGDPRDialog()
    {
        if (!WaitForShowDialog || IsOpening)
            return;
        WaitForShowDialog = false;
        OpenRequestBoard();
    }

    public static void OpenRequestBoard()
    {
        var path = $"UI/{UIStyleManager.Instance.GetUIFolderName(Template)}/PopWindow/{Template}";
        IsOpening = ResourcesAssetHelper.LoadGameObject(path, UIChiefDirector.Instance?.overlay.SafeRoot) is not null;
        // Nobody can say yes to a question that isn't there.
        if (!IsOpening)
            _consent = false;
    }

    /// <summary>The same for California.</summary>
    public static bool TryCheckCCPA()
    {
        if (Preferences.GetText(CCPA_Consent_Key) is { Length: > 0 } answer)
            Consent = answer == "True";
        else
        {
            PolicyType = EPolicyType.CCPA;
            OpenRequestBoard();
        }
        return false;
    }

    public static void SetGDPRFalse() => Preferences.SetText(GDPR_Consent_Key, "false");

    public static bool IsInEEA() => IsInEuropeanUnion();

    public static bool IsInEuropeanUnion() => getCurrencyCode() == EuropeanCurrencyCode || EuropeanUnionRegionCodes.Contains(getCountryCode());

    public static bool IsInCalifornia() => false;

    public static bool IsValidCountryCode() => FullRegionCodes.Contains(getCountryCode());

    public static string getCountryCode() => Platform.Current.Country;

    public static string getLanguageCode() => Platform.Current.Language.Split('-')[0];

    /// <summary>Empty where the country is unknown.</summary>
    public static string getCurrencyCode()
    {
        try { return new RegionInfo(getCountryCode()).ISOCurrencySymbol; }
        catch (ArgumentException) { return ""; }
    }

    public static void RegionLog()
    {
        Log.Info("CountryCode: " + getCountryCode());
        Log.Info("LanguageCode: " + getLanguageCode());
        Log.Info("CurrencyCode: " + getCurrencyCode());
        Log.Info($"EU: {IsInEuropeanUnion()}");
        Log.Info($"ValidRegion: {IsValidCountryCode()}");
    }

    public void OnAgreeClicked() => Answer(true);

    /// <summary>Only an explicit yes to everything counts as consent.</summary>
    public void OnCloseClicked() => Answer(SubOptionToggles.Count > 0 && SubOptionToggles.TrueForAll(static toggle => toggle.IsOn));

    public void OnPrivatePolicyClicked()
    {
        if (PrivatePolicyUrl.Length > 0)
            PlatformUtil.OpenURL(PrivatePolicyUrl);
        else
            LegalTexts.OpenPolicy(isOverPage: false);
    }

    protected override void OnStart()
    {
        _consent = null;
        if (PolicyType == EPolicyType.GDPR)
        {
            foreach (var toggle in SubOptionToggles)
                (toggle.IsOn, toggle.Interactable) = (false, true);
            (CloseButton.Interactable, AgreeButton.Interactable) = (true, true);
        }
        Layout.RebuildNow(RequestBoard);
    }

    // Torn down with the interface: nobody waits for an answer that can't come.
    protected override void OnDestroy() => IsOpening = false;

    private void Answer(bool isYes)
    {
        Consent = isYes;
        IsOpening = false;
        Object.Destroy();
    }
}
