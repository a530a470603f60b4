using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>The transport's view of the messaging service. Called on the main thread; events may come on any.</summary>
public interface IFirebaseMessagingBridge
{
    bool IsAvailable { get; }

    string UnavailableReason { get; }

    Task InitializeAsync(CancellationToken cancellationToken);

    void Subscribe();

    void Unsubscribe();

    Task<string> GetTokenAsync(CancellationToken cancellationToken);

    Task DeleteTokenAsync(CancellationToken cancellationToken);

    event Action<string>? TokenReceived;

    event Action<FirebaseOrvaneMessage>? MessageReceived;
}

/// <summary>One bridge at a time hears the service, and one call for a token at a time reaches it, in the order in which they were made.</summary>
public sealed class FirebaseMessagingSdkBridge : IFirebaseMessagingBridge
{
    private static FirebaseMessagingSdkBridge? owner;
    private static Task nativeTail = Task.CompletedTask;

    private readonly IMessagingService? service = MessagingService.Current;
    private volatile bool subscribed;
    private bool touchedSdk;

    public event Action<string>? TokenReceived;

    public event Action<FirebaseOrvaneMessage>? MessageReceived;

    public bool IsAvailable => service is not null;

    public string UnavailableReason => "Firebase Orvane Messaging transport is only available in Android/iOS players.";

    public Task InitializeAsync(CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        return IsAvailable ? Task.CompletedTask : throw new PushTransportUnavailableException(UnavailableReason);
    }

    public void Subscribe()
    {
        if (subscribed)
            return;
        if (owner is not null && owner != this)
            throw new InvalidOperationException("Only one Firebase Orvane Messaging transport may own SDK callbacks.");
        owner = this;
        try
        {
            service!.TokenRegistrationOnInitEnabled = false;
            subscribed = touchedSdk = true;
            service.TokenReceived += OnTokenReceived;
            service.MessageReceived += OnMessageReceived;
        }
        catch (Exception)
        {
            Unsubscribe();
            throw;
        }
    }

    public void Unsubscribe()
    {
        if (touchedSdk)
        {
            service!.TokenReceived -= OnTokenReceived;
            service.MessageReceived -= OnMessageReceived;
            service.TokenRegistrationOnInitEnabled = false;
        }
        subscribed = touchedSdk = false;
        if (owner == this)
            owner = null;
    }

    private void OnTokenReceived(string token)
    {
        if (subscribed)
            TokenReceived?.Invoke(token);
    }

    private void OnMessageReceived(DeliveredMessage? message)
    {
        if (subscribed && message is not null)
            MessageReceived?.Invoke(new FirebaseOrvaneMessage(
                message.MessageId, message.Title, message.Body, message.Data, message.NotificationOpened, false));
    }

    public Task<string> GetTokenAsync(CancellationToken cancellationToken) => Queue(() => service!.GetTokenAsync(), cancellationToken);

    public Task DeleteTokenAsync(CancellationToken cancellationToken) =>
        Queue(() => PushTasks.AsBoolean(service!.DeleteTokenAsync()), cancellationToken);

    private static Task<T> Queue<T>(Func<Task<T>> call, CancellationToken cancellationToken)
    {
        var link = Execute(nativeTail, call, cancellationToken);
        nativeTail = link;
        return link;
    }

    private static async Task<T> Execute<T>(Task previous, Func<Task<T>> call, CancellationToken cancellationToken)
    {
        await previous.Ended();
        cancellationToken.ThrowIfCancellationRequested();
        return await call();
    }
}

/// <summary>For a build without the messaging service.</summary>
public sealed class MissingFirebaseMessagingBridge : IFirebaseMessagingBridge
{
    public event Action<string>? TokenReceived
    {
        add { }
        remove { }
    }

    public event Action<FirebaseOrvaneMessage>? MessageReceived
    {
        add { }
        remove { }
    }

    public bool IsAvailable => false;

    public string UnavailableReason => "Install com.google.firebase.messaging 12.x (target 12.10.1) before using this transport. "
        + "Legacy Assets-only SDK imports are not enabled by the QZR version define.";

    private PushTransportUnavailableException Fault() => new(UnavailableReason);

    public Task InitializeAsync(CancellationToken cancellationToken) => throw Fault();

    public void Subscribe() => throw Fault();

    public void Unsubscribe() { }

    public Task<string> GetTokenAsync(CancellationToken cancellationToken) => throw Fault();

    public Task DeleteTokenAsync(CancellationToken cancellationToken) => throw Fault();
}
