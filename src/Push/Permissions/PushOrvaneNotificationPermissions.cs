/*
 * Answers a call that only reads and a call that may ask, with each use of the bridge moved to the
 * captured main thread. A request takes the gate, polls until no earlier question is pending,
 * begins its own only if the state is still undecided, polls that to its end and reads again.
 * Callers wait through WithCancellation, so one who gives up leaves at once, while a question
 * already begun keeps the gate. A failing bridge turns into the unavailable snapshot, but work on
 * the wrong thread still ends in an exception.
 */
using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>Whether the device lets this program show notifications. Any thread.</summary>
public interface IPushRuntimePermissionService
{
    /// <summary>Never asks the user.</summary>
    Task<PushAuthorizationSnapshot> GetAsync(CancellationToken cancellationToken);

    /// <summary>Asks if the user has never decided.</summary>
    Task<PushAuthorizationSnapshot> RequestAsync(PushAuthorizationOptions options, CancellationToken cancellationToken);
}

/// <summary>
/// Asks the device, on the main thread, and one question at a time in the whole program. A question on the screen is waited for to its end,
/// even if the one who asked has gone: the next one then gets the answer without a second question.
/// </summary>
public sealed class PushOrvaneNotificationPermissions : IPushRuntimePermissionService
{
    private const PushAuthorizationFeatures AllFeatures = (PushAuthorizationFeatures)15;

    /// <summary>
    /// Static, because separate instances face the same device; with a gate for each instance, two
    /// of them could begin a question at once.
    /// </summary>
    private static readonly SemaphoreSlim PromptGate = new(1, 1);
    private static readonly TimeSpan PollInterval = TimeSpan.FromMilliseconds(50);

    /// <summary>
    /// Null exactly when mainThread is null. Both public methods answer before touching either, and
    /// the null-forgiving operators further down rely on that.
    /// </summary>
    private readonly IPushOrvaneNotificationPermissionBridge? bridge;
    private readonly PushPermissionMainThread? mainThread;

    /// <exception cref="PushPermissionMainThreadException">This isn't the main thread.</exception>
    public PushOrvaneNotificationPermissions()
    {
        bridge = new NotificationCenterPermissionBridge();
        mainThread = PushPermissionMainThread.CaptureOrvane();
    }

    /// <param name="bridge">Null: nothing can be known, and every answer is "unavailable".</param>
    internal PushOrvaneNotificationPermissions(
        IPushOrvaneNotificationPermissionBridge? bridge, SynchronizationContext? mainThreadContext, int mainThreadId)
    {
        this.bridge = bridge;
        mainThread = bridge is null ? null : new PushPermissionMainThread(mainThreadContext, mainThreadId);
    }

    /// <summary>What one step on the main thread has led to.</summary>
    private readonly record struct PermissionStart(PushOrvanePermissionObservation Observation, IPushOrvaneNotificationPermissionRequest? Request);

    private static PushAuthorizationSnapshot Unavailable() => new(PushPresentationAuthorizationState.Unavailable, default, DateTimeOffset.UtcNow);

    public Task<PushAuthorizationSnapshot> GetAsync(CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested();
        return bridge is null ? Task.FromResult(Unavailable()) : GetOnMainThreadAsync(cancellationToken).WithCancellation(cancellationToken);
    }

    public Task<PushAuthorizationSnapshot> RequestAsync(PushAuthorizationOptions options, CancellationToken cancellationToken)
    {
        // The method isn't async, so bad options and a cancelled token throw at the call itself
        // and not from the returned task.
        ArgumentNullException.ThrowIfNull(options);
        cancellationToken.ThrowIfCancellationRequested();
        // Any bit outside the lowest four is refused: 16 leaves 16 and throws, 15 leaves 0 and
        // passes. None passes too, and later leads to a read without a question.
        if ((options.Features & ~AllFeatures) != 0)
            throw new ArgumentOutOfRangeException(nameof(options), "Unsupported presentation-permission features.");
        return bridge is null
            ? Task.FromResult(Unavailable())
            : RequestSerializedAsync(options, cancellationToken).WithCancellation(cancellationToken);
    }

    private async Task<PushAuthorizationSnapshot> GetOnMainThreadAsync(CancellationToken cancellationToken) =>
        (await mainThread!.InvokeAsync(ReadSafely, cancellationToken).ConfigureAwait(false)).Snapshot;

    private PushOrvanePermissionObservation ReadSafely()
    {
        try
        {
            return bridge!.Read();
        }
        catch (Exception)
        {
            // With this state and no question pending, the polling in RequestSerializedAsync ends
            // and the caller gets the unavailable snapshot instead of an exception.
            return new PushOrvanePermissionObservation(Unavailable(), false);
        }
    }

    /// <summary>
    /// Reads and begins in one step on the main thread, so no other work there can change the
    /// permission in between. The request is null if a question is pending, the user has decided,
    /// no feature is wanted or Begin failed.
    /// </summary>
    private PermissionStart PrepareRequest(PushAuthorizationOptions options, CancellationToken cancellationToken)
    {
        var observation = ReadSafely();
        if (observation.RequestPending || observation.Snapshot.State != PushPresentationAuthorizationState.NotDetermined
            || options.Features == PushAuthorizationFeatures.None)
            return new PermissionStart(observation, null);
        // The last point at which cancellation can prevent the question; once it has begun, it is
        // waited for without the caller's token.
        cancellationToken.ThrowIfCancellationRequested();
        try
        {
            return new PermissionStart(observation, bridge!.Begin(options));
        }
        catch (Exception)
        {
            return new PermissionStart(observation, null);
        }
    }

    private async Task<PushAuthorizationSnapshot> RequestSerializedAsync(PushAuthorizationOptions options, CancellationToken cancellationToken)
    {
        // Stands before the try, so a cancelled wait doesn't release a permit it never got.
        await PromptGate.WaitAsync(cancellationToken).ConfigureAwait(false);
        try
        {
            PermissionStart start;
            while (true)
            {
                // While a question is pending, nothing of this call's own is on the screen, so the
                // token may still end the loop and free the gate. If the user allows that earlier
                // question, the next pass reads Authorized and returns it without asking again.
                start = await mainThread!.InvokeAsync(() => PrepareRequest(options, cancellationToken), cancellationToken).ConfigureAwait(false);
                if (!start.Observation.RequestPending)
                    break;
                await Task.Delay(PollInterval, cancellationToken).ConfigureAwait(false);
            }
            if (start.Observation.Snapshot.State != PushPresentationAuthorizationState.NotDetermined
                || options.Features == PushAuthorizationFeatures.None)
                return start.Observation.Snapshot;
            // The observation in start is older than the question, so the answer needs a fresh
            // read. That read takes no token either, as the caller may be gone by now.
            return start.Request is { } request && await WaitForAnswerAsync(request).ConfigureAwait(false)
                ? await GetOnMainThreadAsync(default).ConfigureAwait(false)
                : Unavailable();
        }
        finally
        {
            PromptGate.Release();
        }
    }

    /// <returns>False: nobody knows what became of the question.</returns>
    private async Task<bool> WaitForAnswerAsync(IPushOrvaneNotificationPermissionRequest request)
    {
        try
        {
            // No token here: if a cancelled caller ended this loop, the gate would open with the
            // question still on the screen.
            while (await mainThread!.InvokeAsync(() => request.IsPending, default).ConfigureAwait(false))
                await Task.Delay(PollInterval).ConfigureAwait(false);
            return true;
        }
        catch (Exception exception) when (exception is not PushPermissionMainThreadException)
        {
            return false;
        }
        finally
        {
            // The handle is disposed on the main thread too, and before the gate opens for the
            // next request. Ended keeps a fault of the returned task from replacing the result.
            await mainThread!.InvokeAsync(
                () =>
                {
                    request.Dispose();
                    return true;
                },
                default).Ended().ConfigureAwait(false);
        }
    }
}
