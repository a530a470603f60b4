using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Drives push for this installation: a pump looks at what the host wants and takes the next step towards it, whenever something has changed
/// and every few seconds besides. Once there is nothing left to do it sleeps. No failure leaves it: it shows in <see cref="Status"/>, and the
/// next attempt comes later and later. Any thread; events come on the main one.
/// <para>
/// Whoever changes the provider holds the lifecycle semaphore, whoever writes into the backend the one of the producers; they are taken in
/// this order. The monitor is held for short reads and writes only.
/// </para>
/// </summary>
public sealed partial class PushRuntimeCoordinator : IDisposable
{
    /// <summary>Only another process could have changed something unheard.</summary>
    private static readonly TimeSpan SettledWait = TimeSpan.FromMinutes(10);

    private readonly PushRuntimeCoordinatorOptions options;
    private readonly PushRuntimeMainThread main;
    private readonly PushProviderId provider;

    private readonly SemaphoreSlim lifecycle = new(1, 1);
    private readonly SemaphoreSlim producers = new(1, 1);
    private readonly SemaphoreSlim permissionRequests = new(1, 1);
    private readonly SemaphoreSlim wake = new(0, 1);
    private readonly CancellationTokenSource lifetime = new();
    private readonly Lock gate = new();

    private PushRuntimeDesiredState desired = new(false, false, false, null, null);
    private long metadataRevision;
    private long businessRevision;
    private volatile bool foreground = true;
    private volatile bool enabled;
    private volatile bool deleting;
    private volatile bool stopping;

    private PushInstallationEnrollmentState? state;
    private Task? pump;
    private Task? stop;

    /// <summary>
    /// Set after a failure until the next attempt begins; 0: none. In milliseconds since the start of the machine, for its clock may be put
    /// right meanwhile.
    /// </summary>
    private long nextAttempt;
    private TimeSpan retry;
    private string status = "NotStarted";
    private RuntimePhase phase;

    public PushRuntimeCoordinator(PushRuntimeCoordinatorOptions options)
    {
        ArgumentNullException.ThrowIfNull(options);
        if (options.PollInterval <= TimeSpan.Zero || options.InitialRetryDelay <= TimeSpan.Zero
            || options.MaximumRetryDelay < options.InitialRetryDelay || options.RegistrationTimeout <= TimeSpan.Zero)
            throw new ArgumentException("Runtime intervals must be positive and retry bounds ordered.", nameof(options));
        this.options = options;
        provider = new PushProviderId(options.Profile.ActiveProviderId!);
        main = new PushRuntimeMainThread(options.MainThreadContext);
        retry = options.InitialRetryDelay;
    }

    /// <summary>What the pump is at, for diagnosis.</summary>
    private enum RuntimePhase
    {
        NotStarted,
        EnrollmentRefresh,
        Preferences,
        MetadataPersistence,
        ProviderReadiness,
        PermissionObservation,
        PermissionRequest,
        Enrollment,
        BackendReadiness,
        ProviderCreation,
        Registration,
        BusinessPersistence,
        EventDelivery,
        Deletion,
        ProviderStopping,
        Stopping,
        Idle,
        Stopped,
    }

    public event Action<string>? StatusChanged;

    /// <summary>An event for the game. It is reported, or will be.</summary>
    public event Action<PushPendingEvent>? EventPresented;

    public string Status
    {
        get
        {
            lock (gate)
                return status;
        }
    }

    public string DiagnosticPhase
    {
        get
        {
            lock (gate)
                return phase.ToString();
        }
    }

    /// <summary>Null while no provider has started.</summary>
    public PushClientSnapshot? Snapshot => client?.Snapshot;

    public PushInstallationIdentity? Identity => state?.Identity;

    /// <summary>Begins to work. Later calls do nothing.</summary>
    public void Start()
    {
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(stopping, this);
            pump ??= Task.Run(PumpAsync);
        }
    }

    /// <summary>Wakes the pump, and a failure before is no reason to wait.</summary>
    public void SetDesired(PushRuntimeDesiredState desired)
    {
        ArgumentNullException.ThrowIfNull(desired);
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(stopping, this);
            if (!ReferenceEquals(desired.Metadata, this.desired.Metadata))
                metadataRevision++;
            if (!ReferenceEquals(desired.ClientDesiredState, this.desired.ClientDesiredState))
                businessRevision++;
            this.desired = desired;
            enabled = desired.PreferencesLoaded && desired.NotificationsEnabled;
            if (!enabled || !CanRegister(desired))
                _ = registration?.CancelAsync();
            nextAttempt = 0;
        }
        Wake();
    }

    public void SetForeground(bool foreground)
    {
        this.foreground = foreground;
        if (foreground)
            Wake();
    }

    /// <summary>Once: every call gets the same task.</summary>
    public Task StopAsync()
    {
        lock (gate)
        {
            if (stop is not null)
                return stop;
            stopping = true;
            SetPhase(RuntimePhase.Stopping);
            (metadataSyncState, metadataFailure) = (MetadataSyncPhase.Stopped, MetadataFailure.None);
            _ = lifetime.CancelAsync();
            _ = registration?.CancelAsync();
            return stop = Task.Run(StopCoreAsync);
        }
    }

    /// <summary>Doesn't wait for the end.</summary>
    public void Dispose() => StopAsync().Observe();

    private async Task StopCoreAsync()
    {
        if (pump is not null)
            try
            {
                await pump.ConfigureAwait(false);
            }
            catch (OperationCanceledException)
            {
                // That is how the pump ends.
            }
        if (deleteCleanup is not null)
            await deleteCleanup.ConfigureAwait(false);
        await lifecycle.WaitAsync().ConfigureAwait(false);
        try
        {
            try
            {
                await StopProviderAsync().ConfigureAwait(false);
            }
            finally
            {
                await StopBackendAsync().ConfigureAwait(false);
            }
            SetPhase(RuntimePhase.Stopped);
            SetStatus("Stopped");
        }
        finally
        {
            lifecycle.Release();
        }
    }

    private async Task StopBackendAsync()
    {
        await producers.WaitAsync().ConfigureAwait(false);
        try
        {
            Task[] reads;
            lock (gate)
                reads = [.. completionReads];
            await Task.WhenAll(reads).Ended().ConfigureAwait(false);
            if (backend is not null)
                await backend.StopAsync().ConfigureAwait(false);
            if (options.OwnsEnrollment)
                options.Enrollment.Dispose();
        }
        finally
        {
            producers.Release();
        }
    }

    private async Task PumpAsync()
    {
        while (!lifetime.IsCancellationRequested)
            try
            {
                await TickAsync(lifetime.Token).ConfigureAwait(false);
                TimeSpan delay;
                lock (gate)
                {
                    var left = TimeSpan.FromMilliseconds(nextAttempt - Environment.TickCount64);
                    // Where no messages are wanted, something else may still wait for its next attempt.
                    delay = nextAttempt == 0 && IsSettled ? SettledWait
                        : left > TimeSpan.Zero && left < options.PollInterval ? left : options.PollInterval;
                }
                await wake.WaitAsync(delay, lifetime.Token).ConfigureAwait(false);
            }
            catch (OperationCanceledException)
            {
                // The end, or the next round.
            }
    }

    private async Task TickAsync(CancellationToken token)
    {
        await lifecycle.WaitAsync(token).ConfigureAwait(false);
        try
        {
            lock (gate)
            {
                if (stopping || Environment.TickCount64 < nextAttempt)
                    return;
                nextAttempt = 0;
            }
            await StepAsync(token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (token.IsCancellationRequested)
        {
            throw;
        }
        catch (OperationCanceledException)
        {
            // The provider took too long to register, or is no longer wanted.
            RetryLater("RegistrationRetryPending");
        }
        catch (Exception)
        {
            RetryLater(deleting ? "DeletionRetryPending" : "RetryPending");
        }
        finally
        {
            SetPhase(RuntimePhase.Idle);
            lifecycle.Release();
        }
    }

    private async Task StepAsync(CancellationToken token)
    {
        await RefreshEnrollmentAsync(token).ConfigureAwait(false);
        if (state!.IsDeleted || deleting)
        {
            deleting = true;
            if (!state.IsDeleted)
                await TombstoneCoreAsync(token).ConfigureAwait(false);
            await FinishDeletionCoreAsync(token).ConfigureAwait(false);
            return;
        }
        await LeaveRefusedInstallationAsync(token).ConfigureAwait(false);
        SetPhase(RuntimePhase.Preferences);
        var wanted = ReadDesired();
        if (!wanted.PreferencesLoaded)
        {
            SetStatus("WaitingForPreferences");
            return;
        }
        if (!await PublishMetadataAsync(token).ConfigureAwait(false))
        {
            RetryLater("MetadataRetryPending");
            if (enabled)
                return;
        }
        if (!enabled || !CanRegister(wanted))
        {
            await DisableAsync(token).ConfigureAwait(false);
            SetStatus(enabled ? "WaitingForRegistrationConsent" : "DisabledByLocalPreference");
            return;
        }
        if (!foreground)
        {
            SetStatus("Background");
            return;
        }
        disabledSubmitted = false;
        if (!await CheckProviderAsync(token).ConfigureAwait(false))
            return;
        if (client is null)
            await InitializeProviderAsync(token).ConfigureAwait(false);
        if (client is null)
            return;
        if (!await PublishMetadataAsync(token).ConfigureAwait(false))
        {
            RetryLater("MetadataRetryPending");
            return;
        }
        await PublishBusinessStateAsync(token).ConfigureAwait(false);
        await DrainInboxAsync(token).ConfigureAwait(false);
        lock (gate)
            retry = options.InitialRetryDelay;
        SetStatus("Ready");
    }

    private async Task RefreshEnrollmentAsync(CancellationToken token)
    {
        SetPhase(RuntimePhase.EnrollmentRefresh);
        state = await options.Enrollment.RefreshAsync(token).ConfigureAwait(false);
    }

    private PushRuntimeDesiredState ReadDesired()
    {
        lock (gate)
            return desired;
    }

    private bool CanRegister(PushRuntimeDesiredState wanted) => options.Profile.RegistrationConsentPolicy switch
    {
        PushRegistrationConsentPolicy.Disabled => false,
        PushRegistrationConsentPolicy.RequireExplicitConsent => wanted.RegistrationConsentGranted,
        _ => true,
    };

    /// <summary>Whatever changes this wakes the pump.</summary>
    private bool IsSettled => status is "Ready" or "Background" or "WaitingForPreferences" or "DisabledByLocalPreference"
        or "WaitingForRegistrationConsent" or "Tombstoned";

    /// <summary>Push is wanted, and neither deletion nor the end has begun.</summary>
    private bool IsWanted => enabled && !deleting && CanRegister(ReadDesired());

    /// <summary>Whether a view that was made for a provider may still write.</summary>
    private bool IsLive(int forGeneration, string installationId) =>
        !stopping && IsWanted && forGeneration == generation && state is { IsDeleted: false, Identity: { } identity }
        && identity.InstallationId == installationId;

    private void Wake()
    {
        try
        {
            if (wake.CurrentCount == 0)
                wake.Release();
        }
        catch (SemaphoreFullException)
        {
            // Somebody else was quicker.
        }
    }

    private void RetryLater(string newStatus)
    {
        lock (gate)
        {
            nextAttempt = Environment.TickCount64 + (long)retry.TotalMilliseconds;
            retry = TimeSpan.FromMilliseconds(
                Math.Round(Math.Min(retry.TotalMilliseconds * 2, options.MaximumRetryDelay.TotalMilliseconds)));
        }
        SetStatus(newStatus);
    }

    private void SetStatus(string newStatus)
    {
        lock (gate)
        {
            if (newStatus == status)
                return;
            status = newStatus;
            // Inside the monitor, so that they hear of the changes in their order.
            main.Post(() => PushListeners.InvokeSafely(StatusChanged, newStatus));
        }
    }

    private void SetPhase(RuntimePhase newPhase)
    {
        lock (gate)
            if (phase != RuntimePhase.Stopped)
                phase = stopping && newPhase != RuntimePhase.Stopped ? RuntimePhase.Stopping : newPhase;
    }
}
