/*
 * Sets up a push server, a runtime and a messaging service in memory, so that a test can play the
 * player, the provider and the passing of time. Start builds the host and then calls StartRuntime,
 * which a test may call again after stopping the runtime to imitate a new start of the program.
 * Host, Messaging, the inboxes and the list of presented messages outlive such a restart, only
 * Runtime is replaced. Tests steer it with Want and Deliver and wait with Until.
 */
using Fablet.PushTests.Client;
using Fablet.PushTests.Server;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.FirebaseOrvane;
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Runtime;

/// <summary>The whole runtime against a push server of this machine, with a messaging service that the test speaks for.</summary>
internal sealed class RuntimeWorld : IAsyncDisposable
{
    /// <summary>
    /// Kept by installation id across restarts, so that a second runtime gets the same inbox object
    /// as the first.
    /// </summary>
    private readonly Dictionary<string, IDurablePushEventInbox> inboxes = [];

    private RuntimeWorld(PushHost host, HandMainThread main) => (Host, Main) = (host, main);

    public PushHost Host { get; }

    public HandMainThread Main { get; }

    public MemoryMessaging Messaging { get; } = new();

    public PushRuntimeCoordinator Runtime { get; private set; } = null!;

    public List<string> Presented { get; } = [];

    /// <summary>False: the provider isn't ready.</summary>
    public bool IsReady { get; set; } = true;

    public static RuntimeWorld Start()
    {
        var main = new HandMainThread();
        // The host starts on a pool thread while Await drives the main thread, so neither has to
        // wait for the other.
        var world = new RuntimeWorld(main.Await(Task.Run(PushHost.Start)), main);
        world.Host.Profile.BuildTarget = "Android";
        world.Host.Profile.Distribution = "google_play";
        world.StartRuntime();
        return world;
    }

    /// <summary>As at the start of the program. What is stored is still there.</summary>
    public void StartRuntime()
    {
        MessagingService.Current = Messaging;
        // Firebase counts as ready at once. Whether the provider is ready is decided by IsReady
        // alone, which is read anew at each question.
        FirebaseOrvanePushRuntime.Configure(new FirebaseOrvanePushOptions { WaitForFirebaseReadyAsync = _ => Task.CompletedTask });
        var enrollment = new PushInstallationEnrollment(Host.Options, "fablet", Host.EnrollmentStore);
        Runtime = new PushRuntimeCoordinator(new PushRuntimeCoordinatorOptions(
            Host.Profile, enrollment,
            async token => await Host.EnrollmentStore.GetOutboxProtectorAsync(token),
            (identity, protector) =>
            {
                // One folder for each installation id. Tests that open the outbox themselves must
                // build the same path.
                var store = new AtomicFilePushOutboxStore(Path.Combine(Host.OutboxFolder, identity.InstallationId), protector);
                return new PushRuntimeBackend(new PushServerEndpointSync(Host.Options, store, enrollment), store, protector);
            },
            id => new PushProviderCatalog([new PushProviderCatalogEntry("fcm", typeof(FirebaseOrvanePushTransportFactory).FullName!)])
                .CreateRegistry(id).Resolve(id),
            identity => inboxes.TryGetValue(identity.InstallationId, out var known)
                ? known
                : inboxes[identity.InstallationId] = new PlayerPrefsPushEventInbox("runtime-test." + identity.InstallationId),
            Main, null, (_, _) => Task.FromResult(IsReady))
        {
            // Short times keep the tests quick. Tests that wait a fixed time rely on the 100 ms
            // between polls.
            PollInterval = TimeSpan.FromMilliseconds(100), InitialRetryDelay = TimeSpan.FromMilliseconds(20), OwnsEnrollment = true,
        });
        // Subscribed before the start, so that a message left over from an earlier run isn't
        // presented unseen.
        Runtime.EventPresented += value => Presented.Add($"{value.Kind} {value.Message.Title}");
        Runtime.Start();
    }

    /// <summary>
    /// The marketing subscription follows the same switch: opted out when messages are off, the
    /// enum's default when they are on.
    /// </summary>
    public void Want(bool enabled, string? login = "1") => Runtime.SetDesired(new PushRuntimeDesiredState(
        true, enabled, false, new PushClientDesiredState(
            1, false, null, true, new Dictionary<string, PushSubscriptionState> { ["marketing"] = enabled ? default : PushSubscriptionState.OptedOut }),
        new PushClientMetadata(loginId: login)));

    public void Until(string status) => Main.Until(() => Runtime.Status == status);

    /// <summary>
    /// The title goes into the JSON as it stands, without escaping, so a test can pass an escape
    /// sequence, but a plain quotation mark would break the payload.
    /// </summary>
    public void Deliver(string title, string delivery, bool opened = false) => Messaging.Deliver(new DeliveredMessage(
        null, null, null, new Dictionary<string, string> { ["bcn_payload"] = $$"""{"deliveryId":"{{delivery}}","title":"{{title}}"}""" }, opened));

    /// <summary>
    /// The runtime stops first, as it still uses the server, and the main thread goes last, because
    /// both waits before it need it.
    /// </summary>
    public async ValueTask DisposeAsync()
    {
        Main.Await(Runtime.StopAsync());
        Main.Await(Task.Run(async () => await Host.DisposeAsync()));
        Main.Dispose();
        await Task.CompletedTask;
    }
}

internal sealed class MemoryMessaging : IMessagingService
{
    private readonly List<DeliveredMessage> waiting = [];
    private Action<DeliveredMessage>? received;

    public event Action<string>? TokenReceived;

    public event Action<DeliveredMessage>? MessageReceived
    {
        add
        {
            // The handler is set and the list emptied before anything is handed over, so a message
            // that arrives meanwhile goes straight to the handler and none is given twice.
            received += value;
            var late = waiting.ToList();
            waiting.Clear();
            late.ForEach(message => received!(message));
        }
        remove => received -= value;
    }

    public bool TokenRegistrationOnInitEnabled { get; set; }

    public string Token { get; private set; } = "token1";

    public void Renew(string token) => TokenReceived?.Invoke(Token = token);

    public void Deliver(DeliveredMessage message)
    {
        // Without a listener the message waits for the first one to subscribe, like a message that
        // comes while the game is closed.
        if (received is null)
            waiting.Add(message);
        else
            received(message);
    }

    public Task<string> GetTokenAsync() => Task.FromResult(Token);

    public Task DeleteTokenAsync() => Task.CompletedTask;
}
