using Quorvel.Purchasing;

namespace Quorvel;

/// <summary>Lets the consent platform ask the player as long as it says that it must.</summary>
public sealed class UmpManager : RuntimeSingleton<UmpManager>
{
    private const string LogTag = "[UmpManager]";

    private DeviceConsent.ConsentForm? _consentForm;

    public void InitSDK()
    {
        Log.Info(LogTag + " Ump Start");
        DeviceConsent.Update(isUnderAge: false, OnConsentInfoUpdated);
    }

    public void LoadConsentForm() => DeviceConsent.LoadForm(OnLoadConsentForm);

    public void LoadForm() => LoadConsentForm();

    private void OnConsentInfoUpdated(string? error)
    {
        if (!IsFault(error) && DeviceConsent.IsFormAvailable)
            LoadConsentForm();
    }

    private void OnLoadConsentForm(DeviceConsent.ConsentForm? form, string? error)
    {
        if (IsFault(error))
            return;
        _consentForm = form;
        if (DeviceConsent.IsRequired)
            _consentForm?.Show(OnShowForm);
    }

    private void OnShowForm(string? error)
    {
        if (!IsFault(error))
            LoadConsentForm();
    }

    private static bool IsFault(string? error)
    {
        if (error is not null)
            Log.Error($"{LogTag} {error}");
        return error is not null;
    }
}
