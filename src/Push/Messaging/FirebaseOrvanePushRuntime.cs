using Tamberly.Beaconry.Core;

[assembly: PushProviderFactory(
    Tamberly.Beaconry.FirebaseOrvane.FirebaseOrvanePushProviderDescriptor.ProviderIdValue,
    typeof(Tamberly.Beaconry.FirebaseOrvane.FirebaseOrvanePushTransportFactory))]

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>What the transport asks of its host.</summary>
public sealed class FirebaseOrvanePushOptions
{
    /// <summary>Ends when the shared services are ready. Needed.</summary>
    public Func<CancellationToken, Task>? WaitForFirebaseReadyAsync { get; set; }

    public Func<CancellationToken, Task<PushAuthorizationSnapshot>>? GetPresentationAuthorizationAsync { get; set; }

    public Func<PushAuthorizationOptions, CancellationToken, Task<PushAuthorizationSnapshot>>? RequestPresentationAuthorizationAsync { get; set; }

    public Func<bool>? IsForeground { get; set; }

    /// <summary>Whoever keeps options keeps a copy.</summary>
    internal FirebaseOrvanePushOptions Copy() => (FirebaseOrvanePushOptions)MemberwiseClone();
}

public static class FirebaseOrvanePushProviderDescriptor
{
    public const string ProviderIdValue = "fcm";
    public const string RegistrationIdKind = "fcm_token";
    public const string GoogleServicesJsonPathSetting = "googleServicesJsonPath";
    public const string GoogleServiceInfoPlistPathSetting = "googleServiceInfoPlistPath";
    public const string DefaultChannelIdSetting = "defaultChannelId";

    public static PushProviderId Id { get; } = new(ProviderIdValue);

    public static bool Supports(PushBuildProfile? profile) => profile?.ActiveProviderId == ProviderIdValue
        && (IsTarget(profile, "Android", "google_play") || IsTarget(profile, "iOS", "apple_app_store"));

    internal static bool IsIos(PushBuildProfile profile) => string.Equals(profile.BuildTarget, "iOS", StringComparison.OrdinalIgnoreCase);

    private static bool IsTarget(PushBuildProfile profile, string target, string distribution) =>
        string.Equals(profile.BuildTarget, target, StringComparison.OrdinalIgnoreCase) && profile.Distribution == distribution;
}

/// <summary>The host configures it once, on the main thread, before the first transport.</summary>
public static class FirebaseOrvanePushRuntime
{
    private static FirebaseOrvanePushOptions? configured;
    private static FirebaseOrvaneSynchronizationDispatcher? dispatcher;

    public static void Configure(FirebaseOrvanePushOptions options)
    {
        if (options?.WaitForFirebaseReadyAsync is null)
            throw new ArgumentException("A host shared Firebase readiness hook is required.", nameof(options));
        dispatcher = new FirebaseOrvaneSynchronizationDispatcher();
        configured = options.Copy();
    }

    public static IPushTransport Create() => configured is null || dispatcher is null
        ? throw new PushTransportUnavailableException(
            "Call FirebaseOrvanePushRuntime.Configure on Orvane's main thread before creating the fcm transport.")
        : new FirebaseOrvanePushTransport(new FirebaseMessagingSdkBridge(), dispatcher, configured);
}

public sealed class FirebaseOrvanePushTransportFactory : IPushTransportFactory
{
    public PushProviderId Id => FirebaseOrvanePushProviderDescriptor.Id;

    public IPushTransport Create() => FirebaseOrvanePushRuntime.Create();
}
