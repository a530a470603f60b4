/*
 * Starts a push server over a temporary folder and builds around its address what a client needs:
 * options, profile, vault, enrollment and the outbox's protector. Start is the only way in, as the
 * constructor wants a server that already runs. The server's file and the outbox lie in one
 * folder, so they outlast StopServer and RestartServer and go with DisposeAsync. Syncs from
 * OpenSync share the one Enrollment and are kept until then.
 */
using Fablet.LocalServer.Push;
using Fablet.PushTests.Enrollment;
using Fablet.PushTests.Outbox;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Server;

/// <summary>A push server with an enrolled installation and its outbox.</summary>
internal sealed class PushHost : IAsyncDisposable
{
    private readonly TemporaryFolder folder;
    /// <summary>
    /// Filled by Keep alone. DisposeAsync stops what is in here, so a sync made elsewhere has to be
    /// handed to Keep.
    /// </summary>
    private readonly List<PushServerEndpointSync> syncs = [];
    /// <summary>
    /// Replaced by RestartServer. Options and Profile hold the first server's address, so the next
    /// one has to listen on the same port.
    /// </summary>
    private PushServer server;

    /// <summary>
    /// The order counts: EnrollmentStore needs Options, and Enrollment needs both. Vault is there
    /// already, because property initializers run before this body.
    /// </summary>
    private PushHost(PushServer server, TemporaryFolder folder)
    {
        this.server = server;
        this.folder = folder;
        Options = new PushServerClientOptions(server.Address, allowInsecureHttpForDevelopment: true, maxResponseBodyBytes: 4096);
        Profile = new PushBuildProfile
        {
            ProfileId = "local", AppId = "fablet", AppVariantId = "desktop", BuildTarget = "linux", Distribution = "direct",
            ActiveProviderId = "fcm", BackendBaseUrl = server.Address,
        };
        EnrollmentStore = new SecurePushInstallationEnrollmentStore(Vault, Options, "fablet");
        Enrollment = new PushInstallationEnrollment(Options, "fablet", EnrollmentStore);
        Protector = Sample.Protector();
    }

    public PushServerClientOptions Options { get; }

    public PushBuildProfile Profile { get; }

    public MemoryVault Vault { get; } = new();

    public SecurePushInstallationEnrollmentStore EnrollmentStore { get; }

    public PushInstallationEnrollment Enrollment { get; }

    public AesCbcHmacPushOutboxProtector Protector { get; }

    /// <summary>Where the server keeps what it knows.</summary>
    public string ServerFile => Path.Combine(folder.Path, "server.json");

    public string OutboxFolder => Path.Combine(folder.Path, "outbox");

    public PushServer Server => server;

    public static async Task<PushHost> Start()
    {
        var folder = new TemporaryFolder();
        return new PushHost(await PushServer.Start(Path.Combine(folder.Path, "server.json"), 0), folder);
    }

    /// <summary>
    /// The field keeps the stopped server: RestartServer still reads the port from its address, and
    /// without a restart DisposeAsync disposes it a second time.
    /// </summary>
    public async Task StopServer() => await server.DisposeAsync();

    /// <summary>At the same address, with what it knew.</summary>
    public async Task RestartServer() =>
        server = await PushServer.Start(ServerFile, new Uri(server.Address).Port);

    public AtomicFilePushOutboxStore OpenStore() => new(OutboxFolder, Protector);

    /// <summary>
    /// Without a store it opens a new one over the same folder. A test that wants to hold or wrap
    /// the store passes its own.
    /// </summary>
    public PushServerEndpointSync OpenSync(IPushOutboxStore? store = null) =>
        Keep(new PushServerEndpointSync(Options, store ?? OpenStore(), Enrollment));

    /// <summary>Its worker will have ended before the outbox goes.</summary>
    public PushServerEndpointSync Keep(PushServerEndpointSync sync)
    {
        syncs.Add(sync);
        return sync;
    }

    /// <summary>
    /// Only installation, sequence and token differ between requests, apart from the times, which
    /// are taken at the call.
    /// </summary>
    public PushEndpointSyncRequest Upsert(string installationId, long sequence, string token = "token") => new(
        installationId, Profile,
        new PushRegistration
        {
            ProviderId = new PushProviderId("fcm"), RegistrationId = token, RegistrationIdKind = "token", ObservedAt = DateTimeOffset.UtcNow,
        },
        new Dictionary<string, string> { ["language"] = "en" }, new Dictionary<string, PushSubscriptionState> { ["news"] = PushSubscriptionState.OptedIn },
        sequence, DateTimeOffset.UtcNow, 1, true, true, true, PushPresentationAuthorizationState.Authorized,
        PushAuthorizationFeatures.Alert | PushAuthorizationFeatures.Badge, DateTimeOffset.UtcNow);

    public async ValueTask DisposeAsync()
    {
        // The syncs stop first, since they use Enrollment and Protector. The folder goes last,
        // because the server's file and the outbox are in it.
        foreach (var sync in syncs)
            await sync.StopAsync();
        Enrollment.Dispose();
        Protector.Dispose();
        await server.DisposeAsync();
        folder.Dispose();
    }
}
