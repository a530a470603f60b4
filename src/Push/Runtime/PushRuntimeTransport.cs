using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// A provider's transport for the client: called on the main thread only, and silent once it is stopped. Questions of permission go to the
/// device's own service where there is one.
/// </summary>
public sealed class PushRuntimeTransport : IPushTransport, IAsyncDisposable
{
    private readonly IPushTransport inner;
    private readonly PushRuntimeMainThread main;
    private readonly IPushRuntimePermissionService? permissions;
    private volatile bool stopped;

    public PushRuntimeTransport(IPushTransport inner, PushRuntimeMainThread main, IPushRuntimePermissionService? permissions)
    {
        this.inner = inner;
        this.main = main;
        this.permissions = permissions;
        inner.RegistrationChanged += ForwardRegistration;
    }

    public event Action<PushRegistrationChanged>? RegistrationChanged;

    public PushProviderId Id => inner.Id;

    public PushTransportCapabilities Capabilities => inner.Capabilities;

    public PushTransportSnapshot? Snapshot => inner.Snapshot;

    private void ForwardRegistration(PushRegistrationChanged change)
    {
        if (!stopped)
            RegistrationChanged?.Invoke(change);
    }

    public Task InitializeAsync(PushTransportContext context, CancellationToken cancellationToken) =>
        main.InvokeAsync(() => inner.InitializeAsync(context, cancellationToken), cancellationToken);

    public Task StartRegistrationAsync(CancellationToken cancellationToken) =>
        main.InvokeAsync(() => inner.StartRegistrationAsync(cancellationToken), cancellationToken);

    public Task StopAsync(CancellationToken cancellationToken)
    {
        stopped = true;
        return main.InvokeAsync(
            () =>
            {
                inner.SetNotificationEventSink(null);
                return inner.StopAsync(cancellationToken);
            },
            cancellationToken);
    }

    public Task DeleteProviderRegistrationAsync(CancellationToken cancellationToken) =>
        main.InvokeAsync(() => inner.DeleteProviderRegistrationAsync(cancellationToken), cancellationToken);

    public Task<PushAuthorizationSnapshot?> GetPresentationAuthorizationAsync(CancellationToken cancellationToken) => main.InvokeAsync(
        async () => permissions is null
            ? await inner.GetPresentationAuthorizationAsync(cancellationToken)
            : await permissions.GetAsync(cancellationToken),
        cancellationToken);

    public Task<PushAuthorizationSnapshot?> RequestPresentationAuthorizationAsync(
        PushAuthorizationOptions options, CancellationToken cancellationToken) => main.InvokeAsync(
        async () => permissions is null
            ? await inner.RequestPresentationAuthorizationAsync(options, cancellationToken)
            : await permissions.RequestAsync(options, cancellationToken),
        cancellationToken);

    public void SetNotificationEventSink(IPushNotificationEventSink? sink) => main.Post(() =>
    {
        if (!stopped || sink is null)
            inner.SetNotificationEventSink(sink);
    });

    public Task RetireInstallationEventsAsync(string installationId, CancellationToken cancellationToken) =>
        main.InvokeAsync(() => inner.RetireInstallationEventsAsync(installationId, cancellationToken), cancellationToken);

    public async ValueTask DisposeAsync() => await main.InvokeAsync(
        () =>
        {
            inner.RegistrationChanged -= ForwardRegistration;
            RegistrationChanged = null;
            (inner as IDisposable)?.Dispose();
            return true;
        },
        default).ConfigureAwait(false);
}
