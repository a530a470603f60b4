using Fablet.PushTests.Client;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.FirebaseOrvane;

namespace Fablet.PushTests.Messaging;

public sealed class MessagingTransportTests : IDisposable
{
    private static readonly PushBuildProfile Profile = new() { ActiveProviderId = "fcm", BuildTarget = "android", Distribution = "google_play" };

    private readonly HandMainThread main = new();
    private readonly HandBridge bridge = new();
    private readonly FirebaseOrvanePushTransport transport;

    public MessagingTransportTests()
    {
        transport = new FirebaseOrvanePushTransport(
            bridge, new FirebaseOrvaneSynchronizationDispatcher(), new FirebaseOrvanePushOptions { WaitForFirebaseReadyAsync = _ => Task.CompletedTask });
        main.Await(transport.InitializeAsync(new PushTransportContext("i1", Profile), default));
    }

    public void Dispose() => main.Dispose();

    private (PushTransportRegistrationState, string?, string?) State =>
        (transport.Snapshot.RegistrationState, transport.Snapshot.Registration?.RegistrationId, transport.Snapshot.LastError);

    [Fact]
    public void ANewerTokenIsNotReplacedByAnOlderOne()
    {
        var reasons = new List<string>();
        transport.RegistrationChanged += change => reasons.Add(change.Reason);
        var start = transport.StartRegistrationAsync(default);
        bridge.Renew("new");
        bridge.Token.SetResult("old");
        main.Await(start);
        Assert.Equal((PushTransportRegistrationState.Available, "new", null), State);
        bridge.Renew("new");
        bridge.Renew(" ");
        Assert.Equal((PushTransportRegistrationState.Invalid, "new", "firebase_token_invalid:InvalidOperationException"), State);
        Assert.Equal(["token_refreshed", "firebase_token_invalid"], reasons);
        main.Await(transport.DeleteProviderRegistrationAsync(default));
        Assert.Equal((PushTransportRegistrationState.Missing, null, null), State);
    }

    [Fact]
    public void AStopEndsAStart()
    {
        var start = transport.StartRegistrationAsync(default);
        Assert.Throws<InvalidOperationException>(() => main.Await(transport.StartRegistrationAsync(default)));
        main.Await(transport.StopAsync(default));
        Assert.Throws<TaskCanceledException>(() => main.Await(start));
        Assert.Equal((PushTransportRegistrationState.Missing, null, null), State);
        Assert.Throws<InvalidOperationException>(() => main.Await(transport.InitializeAsync(new PushTransportContext("i2", Profile), default)));
        bridge.Token = new TaskCompletionSource<string>();
        bridge.Token.SetException(new IOException());
        Assert.Throws<IOException>(() => main.Await(transport.StartRegistrationAsync(default)));
        Assert.Equal("firebase_registration_failed:IOException", transport.Snapshot.LastError);
    }

    [Fact]
    public void MessagesWaitForTheirSink()
    {
        bridge.Token.SetResult("t");
        main.Await(transport.StartRegistrationAsync(default));
        for (var i = 0; i < 257; i++)
            bridge.Deliver($"d{i}");
        Assert.Equal((256, "firebase_managed_event_queue_full"), (transport.PendingEventCount, transport.Snapshot.LastError));
        main.Await(transport.RetireInstallationEventsAsync("another", default));
        var sink = new Sink { Answer = PushTransportEventDisposition.RetryLater };
        transport.SetNotificationEventSink(sink);
        main.Run();
        Assert.Equal((256, 1), (transport.PendingEventCount, sink.Taken));
        sink.Answer = PushTransportEventDisposition.Accepted;
        main.Await(transport.FlushPendingEventsAsync(default));
        Assert.Equal((0, 257), (transport.PendingEventCount, sink.Taken));
    }

    private sealed class Sink : IPushNotificationEventSink
    {
        public PushTransportEventDisposition Answer { get; set; }

        public int Taken { get; private set; }

        public Task<PushTransportEventDisposition> AcceptReceivedAsync(PushNotificationReceived notification, CancellationToken cancellationToken)
        {
            Taken++;
            return Task.FromResult(Answer);
        }

        public Task<PushTransportEventDisposition> AcceptOpenedAsync(PushNotificationOpened notification, CancellationToken cancellationToken) =>
            Task.FromResult(Answer);
    }

    private sealed class HandBridge : IFirebaseMessagingBridge
    {
        public event Action<string>? TokenReceived;

        public event Action<FirebaseOrvaneMessage>? MessageReceived;

        public TaskCompletionSource<string> Token { get; set; } = new();

        public bool IsAvailable => true;

        public string UnavailableReason => "";

        public void Renew(string token) => TokenReceived?.Invoke(token);

        public void Deliver(string delivery) => MessageReceived?.Invoke(
            new FirebaseOrvaneMessage(null, null, null, new Dictionary<string, string> { ["bcn_delivery_id"] = delivery }, false, false));

        public Task InitializeAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public void Subscribe() { }

        public void Unsubscribe() { }

        public Task<string> GetTokenAsync(CancellationToken cancellationToken) => Token.Task;

        public Task DeleteTokenAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
