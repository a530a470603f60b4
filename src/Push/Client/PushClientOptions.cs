namespace Tamberly.Beaconry.Core;

public sealed class PushInitOptions(PushBuildProfile buildProfile)
{
    public PushBuildProfile BuildProfile { get; } = buildProfile ?? throw new ArgumentNullException(nameof(buildProfile));

    public bool RegistrationConsentGranted { get; set; }
}

public sealed class PushDeleteOptions
{
    /// <summary>Also at the provider, not only at the push server.</summary>
    public bool DeleteProviderRegistration { get; set; }

    /// <summary>False: the next installation id is made when one is needed.</summary>
    public bool RotateInstallationId { get; set; } = true;

    public TimeSpan ProviderDeletionTimeout { get; set; } = TimeSpan.FromSeconds(30);
}

/// <summary>What the user is asked to allow.</summary>
public sealed class PushAuthorizationOptions(PushAuthorizationFeatures features)
{
    public static PushAuthorizationOptions AlertSoundAndBadge =>
        new(PushAuthorizationFeatures.Alert | PushAuthorizationFeatures.Sound | PushAuthorizationFeatures.Badge);

    public PushAuthorizationFeatures Features { get; } = features;
}
