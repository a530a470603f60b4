using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.FirebaseOrvane;
using Tamberly.Beaconry.ServerClient;

namespace Quorvel.Beaconry;

/// <summary>
/// Brings push messages to the game: puts the runtime together from the build's settings, and from then on carries what the game says in
/// <see cref="TalewispIntegration"/> to it and back. Whatever fails here, the game goes on without push.
/// </summary>
public sealed partial class TalewispHost : Component
{
    private const string OutboxFolder = "Talewisp";
    private const string MessagesFolder = "Messages";
    private const int MaximumRequestBytes = 262_144;
    private const int MaximumResponseBytes = 4096;

    private static TalewispHost? instance;

    private PushRuntimeCoordinator? runtime;
    private PushInstallationEnrollment? enrollment;
    private PushOrvaneNotificationPermissions? permissions;
    private NativePushSecureVault? vault;
    private PushClientMetadata? automaticMetadata;
    private PushClientMetadata? desiredMetadata;
    private PushClientDesiredState? clientDesired;
    private long observedMetadataRevision = -1;
    private long preferenceRevision;
    private bool preferencesLoaded;
    private bool notificationsEnabled;
    private bool focused = true;
    private bool paused;
    private bool stopping;

    /// <summary>
    /// The push server that belongs to the game server. Null: only the build's settings may name one, and none on this machine, where such a
    /// server would be somebody else's.
    /// </summary>
    public static string? ServerAddress { get; set; }

    /// <summary>The end of the last runtime. A runtime needs frames to end; a program that closes doesn't wait.</summary>
    internal static Task Stopped { get; private set; } = Task.CompletedTask;

    private bool IsForeground => focused && !paused;

    /// <summary>Belongs into the start of the program, on the main thread and before the first scene.</summary>
    public static void Create()
    {
        if (instance is not null)
            return;
        PushClientMetadataCapture.RememberMainThread();
        AndroidPushSecureVaultBackend.CaptureOrvaneContext();
        MessagingService.Current ??= new FolderMessagingService(Path.Combine(Storage.PersistentFolder, MessagesFolder));
        var home = new SceneObject(nameof(TalewispHost));
        home.KeepAcrossScenes();
        home.Add<TalewispHost>();
    }

    protected override void OnCreate()
    {
        if (instance is not null)
        {
            Object.Destroy();
            return;
        }
        instance = this;
        TalewispIntegration.RequestPermission = RequestPermissionAsync;
        TalewispIntegration.NotificationsChanged += OnPreferences;
        TalewispIntegration.MetadataChanged += ForwardDesired;
        BeginDiagnosis();
        try
        {
            Compose();
        }
        catch (Exception)
        {
            ReleaseRuntime();
            TellFailedStart();
        }
    }

    private void Compose()
    {
        initializationPhase = "Resources";
        var settings = PushBuildSettings.Load();
        var profile = settings.Profile;
        var scope = "lumen417-device-push-v1";
        if (ServerAddress is { } local && local != profile.BackendBaseUrl)
        {
            profile.BackendBaseUrl = local;
            // Who we are at a server belongs to its address.
            scope += "@" + local;
        }
        // A server on this machine has no certificate, and needs none.
        var isLocal = Uri.TryCreate(profile.BackendBaseUrl, UriKind.Absolute, out var address) && address.IsLoopback;
        if (isLocal && ServerAddress is null)
            return;
        var options = new PushServerClientOptions(
            profile.BackendBaseUrl!, isLocal, null, MaximumRequestBytes, MaximumResponseBytes);
        initializationPhase = "MetadataCapture";
        automaticMetadata = PushClientMetadataCapture.Capture(null, null, Build.Version, Build.VersionCode);
        initializationPhase = "PermissionService";
        permissions = new PushOrvaneNotificationPermissions();
        initializationPhase = "NativeVault";
        vault = new NativePushSecureVault(new PushSecureVaultOptions(
            "com.tamberly.beaconry", scope, "com.quorvelgame.fablet.com.tamberly.talewisp.vault.v1",
            "com.tamberly.talewisp.vault.v1.", "talewisp-vault-v1"));
        initializationPhase = "EnrollmentStore";
        var enrollmentStore = new SecurePushInstallationEnrollmentStore(vault, options, profile.AppId!, true, "azjvg-d0");
        var own = enrollment = new PushInstallationEnrollment(options, profile.AppId!, enrollmentStore);
        initializationPhase = "ProviderConfiguration";
        if (profile.ActiveProviderId == FirebaseOrvanePushProviderDescriptor.ProviderIdValue)
            ConfigureTransport(permissions);

        var root = Path.Combine(Storage.PersistentFolder, OutboxFolder);
        var runtimeOptions = new PushRuntimeCoordinatorOptions(
            profile, own,
            async token => await enrollmentStore.GetOutboxProtectorAsync(token),
            (identity, protector) =>
            {
                var store = new AtomicFilePushOutboxStore(Path.Combine(root, identity.InstallationId), protector);
                TalewispIntegration.PublishDiagnosticIdentity(identity.AppId, identity.InstallationId);
                return new PushRuntimeBackend(new PushServerEndpointSync(options, store, own), store, protector);
            },
            provider => settings.Catalog.CreateRegistry(provider).Resolve(provider),
            static identity => new PlayerPrefsPushEventInbox("talewisp.events." + identity.InstallationId),
            MainThread.Context, permissions, IsProviderReadyAsync)
        {
            OwnsEnrollment = true,
        };
        initializationPhase = "RuntimeStartup";
        runtime = new PushRuntimeCoordinator(runtimeOptions);
        runtime.StatusChanged += OnStatus;
        runtime.EventPresented += OnEventPresented;
        ForwardDesired();
        runtime.SetForeground(IsForeground);
        runtime.Start();
    }

    private void ConfigureTransport(PushOrvaneNotificationPermissions service) => FirebaseOrvanePushRuntime.Configure(new FirebaseOrvanePushOptions
    {
        WaitForFirebaseReadyAsync = async token =>
        {
            if (!await IsProviderReadyAsync(FirebaseOrvanePushProviderDescriptor.Id, token))
                throw new InvalidOperationException("Shared Firebase host is not ready.");
        },
        GetPresentationAuthorizationAsync = service.GetAsync,
        RequestPresentationAuthorizationAsync = service.RequestAsync,
        IsForeground = () => IsForeground,
    });

    /// <summary>Doesn't wait: the runtime asks again.</summary>
    private static Task<bool> IsProviderReadyAsync(PushProviderId provider, CancellationToken token)
    {
        token.ThrowIfCancellationRequested();
        return Task.FromResult(provider != FirebaseOrvanePushProviderDescriptor.Id || FirebaseInit.IsFirebaseReady);
    }

    private void OnPreferences(bool _) => ForwardDesired();

    /// <summary>What hasn't changed goes as the same object again: by this the runtime knows that nothing is new.</summary>
    private void ForwardDesired()
    {
        if (runtime is null || stopping)
            return;
        var (isLoaded, isEnabled) = (TalewispIntegration.PreferencesLoaded, TalewispIntegration.NotificationsEnabled);
        if (clientDesired is null || isLoaded != preferencesLoaded || isEnabled != notificationsEnabled)
        {
            (preferencesLoaded, notificationsEnabled) = (isLoaded, isEnabled);
            var wanted = isEnabled ? PushSubscriptionState.OptedIn : PushSubscriptionState.OptedOut;
            clientDesired = new PushClientDesiredState(
                ++preferenceRevision, false, null, isLoaded,
                new Dictionary<string, PushSubscriptionState> { ["marketing"] = wanted, ["transactional"] = wanted });
        }
        if (TalewispIntegration.MetadataRevision != observedMetadataRevision)
        {
            observedMetadataRevision = TalewispIntegration.MetadataRevision;
            desiredMetadata = Metadata(automaticMetadata!.Timezone, TalewispIntegration.DesiredLoginId, TalewispIntegration.DesiredClientId);
        }
        runtime.SetDesired(new PushRuntimeDesiredState(isLoaded, isEnabled, false, clientDesired, desiredMetadata));
    }

    private PushClientMetadata Metadata(string? timezone, string? loginId, string? clientId)
    {
        var device = automaticMetadata!;
        return new PushClientMetadata(
            device.AppVersion, device.OsName, device.OsVersion, device.DeviceModel, device.DeviceManufacturer, device.DeviceType, device.Language,
            timezone, device.DeviceId, loginId, clientId, device.VersionCode);
    }

    private void ObserveTimezone(string? timezone)
    {
        if (stopping || runtime is null || timezone is null || automaticMetadata is null || timezone == automaticMetadata.Timezone)
            return;
        automaticMetadata = Metadata(timezone, null, null);
        observedMetadataRevision = -1;
        ForwardDesired();
    }

    protected override void OnFocus(bool focused) => ChangeForeground(() => this.focused = focused);

    protected override void OnPause(bool paused) => ChangeForeground(() => this.paused = paused);

    private void ChangeForeground(Action change)
    {
        var before = IsForeground;
        change();
        if (stopping)
            return;
        runtime?.SetForeground(IsForeground);
        if (!before && IsForeground && runtime is not null)
            ObserveTimezone(PushClientMetadataCapture.CaptureTimezone());
    }

    private Task RequestPermissionAsync() => runtime is null || stopping
        ? Task.CompletedTask
        : runtime.RequestPermissionAsync(PushAuthorizationOptions.AlertSoundAndBadge);

    private static void OnEventPresented(PushPendingEvent value) => TalewispIntegration.PublishNotificationText(
        value.Message.Title, value.Message.Body, value.Kind == PushPendingEventKind.Opened);

    protected override void OnQuit() => StopHost();

    protected override void OnDestroy()
    {
        if (instance == this)
            StopHost();
    }

    private void StopHost()
    {
        if (stopping)
            return;
        stopping = true;
        TalewispIntegration.NotificationsChanged -= OnPreferences;
        TalewispIntegration.MetadataChanged -= ForwardDesired;
        TalewispIntegration.RequestPermission = null;
        ReleaseRuntime();
        if (instance == this)
            instance = null;
        Status = "Stopped";
    }

    /// <summary>The runtime ends in its own time, and the enrollment with it.</summary>
    private void ReleaseRuntime()
    {
        var released = runtime;
        runtime = null;
        if (released is null)
            enrollment?.Dispose();
        else
        {
            released.StatusChanged -= OnStatus;
            released.EventPresented -= OnEventPresented;
            Stopped = released.StopAsync();
        }
        enrollment = null;
    }
}
