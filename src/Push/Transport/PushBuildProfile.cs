namespace Tamberly.Beaconry.Core;

/// <summary>When the device may be registered with its push provider.</summary>
public enum PushRegistrationConsentPolicy
{
    Automatic = 0,
    RequireExplicitConsent = 1,
    Disabled = 2,
}

/// <summary>What a build knows about its push server and provider. Blank texts count as absent.</summary>
public sealed class PushBuildProfile
{
    public string? ProfileId { get; set => field = Text(value); }

    /// <summary>The app's id at the push server.</summary>
    public string? AppId { get; set => field = Text(value); }

    public string? AppVariantId { get; set => field = Text(value); }

    public string? BuildTarget { get; set => field = Text(value); }

    public string? Distribution { get; set => field = Text(value); }

    public bool PushRequired { get; set; }

    public string? ActiveProviderId { get; set => field = ProviderText(value); }

    public string? ProviderConfigId { get; set => field = Text(value); }

    public string? BackendBaseUrl { get; set => field = Text(value); }

    public PushRegistrationConsentPolicy RegistrationConsentPolicy { get; set; }

    /// <summary>Only for the tools that make a build.</summary>
    public string? ProviderSettingsAsset { get; set; }

    public List<PushProviderSetting?> ProviderSettings { get; set; } = [];

    private static string? Text(string? value) => string.IsNullOrWhiteSpace(value) ? null : value.Trim();

    internal static string? ProviderText(string? value) => string.IsNullOrWhiteSpace(value) ? null : new PushProviderId(value).Value;

    /// <summary>The first setting of that provider with that key.</summary>
    public bool TryGetProviderSetting(PushProviderId providerId, string key, out string? value)
    {
        if (providerId.IsEmpty)
            throw new ArgumentException("Provider ID cannot be empty.", nameof(providerId));
        if (string.IsNullOrWhiteSpace(key))
            throw new ArgumentException("Setting key cannot be empty.", nameof(key));
        var found = ProviderSettings.Find(setting => setting?.ProviderId == providerId.Value && setting!.Key == key);
        value = found?.Value;
        return found is not null;
    }
}

public sealed class PushProviderSetting
{
    public string? ProviderId { get; set => field = PushBuildProfile.ProviderText(value); }

    public string? Key { get; set => field = value?.Trim(); }

    public string? Value { get; set; }
}
