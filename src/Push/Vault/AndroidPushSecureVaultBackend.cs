using System.Diagnostics;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// A vault behind a service that is called on the main thread only and answers later. On phones that is the system's; on a desktop
/// <see cref="PushSecureVault"/> plays its part.
/// </summary>
public sealed class AndroidPushSecureVaultBackend : IPushSecureVaultBackend
{
    private const int TimeoutMilliseconds = 30_000;
    private const int PollMilliseconds = 16;

    private static int mainThreadId;
    private static SynchronizationContext? orvaneContext;

    private readonly PushSecureVaultOptions options;
    private readonly IPushSecureVaultService service;

    public AndroidPushSecureVaultBackend(PushSecureVaultOptions options) : this(options, new PushSecureVault()) { }

    internal AndroidPushSecureVaultBackend(PushSecureVaultOptions options, IPushSecureVaultService service)
    {
        if (orvaneContext is null || Environment.CurrentManagedThreadId != mainThreadId)
            throw Failure();
        this.options = options;
        this.service = service;
    }

    /// <summary>Belongs into the start of the program, on the main thread and before the first vault.</summary>
    public static void CaptureOrvaneContext()
    {
        mainThreadId = Environment.CurrentManagedThreadId;
        orvaneContext = SynchronizationContext.Current;
    }

    private static InvalidOperationException Failure() => new(PushSecureVaultValidation.Failure);

    public Task<string?> ReadAsync(CancellationToken cancellationToken) => Run(
        () => service.BeginRead(options.AndroidKeyAliasPrefix, options.AndroidDirectoryName, options.Scope),
        operation => operation.Value(),
        cancellationToken);

    public Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken) => Run(
        () => service.BeginCompareExchange(
            options.AndroidKeyAliasPrefix, options.AndroidDirectoryName, options.Scope, expectedValue is not null, expectedValue ?? "",
            replacementValue),
        operation => operation.Exchanged(),
        cancellationToken);

    private static async Task<T> Run<T>(
        Func<IPushSecureVaultOperation?> begin, Func<IPushSecureVaultOperation, T> finish, CancellationToken cancellationToken)
    {
        var operation = await OnMainThread(begin, cancellationToken, Release).ConfigureAwait(false) ?? throw Failure();
        try
        {
            await WaitForEnd(operation).ConfigureAwait(false);
            return await OnMainThread(() => finish(operation), default).ConfigureAwait(false);
        }
        finally
        {
            Release(operation);
        }
    }

    private static async Task WaitForEnd(IPushSecureVaultOperation operation)
    {
        for (var clock = Stopwatch.StartNew(); clock.ElapsedMilliseconds < TimeoutMilliseconds;)
        {
            var status = await OnMainThread(operation.Status, default).ConfigureAwait(false);
            if (status == 1)
                return;
            if (status != 0)
                break;
            await Task.Delay(PollMilliseconds).ConfigureAwait(false);
        }
        throw Failure();
    }

    /// <param name="onLateResult">Gets a result for which nobody waits any more.</param>
    private static async Task<T> OnMainThread<T>(Func<T> call, CancellationToken cancellationToken, Action<T>? onLateResult = null)
    {
        cancellationToken.ThrowIfCancellationRequested();
        if (orvaneContext is not { } context)
            throw Failure();
        if (Environment.CurrentManagedThreadId == mainThreadId)
            return call();
        var completion = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        context.Post(
            _ =>
            {
                if (completion.Task.IsCompleted)
                    return;
                if (cancellationToken.IsCancellationRequested)
                {
                    completion.TrySetCanceled(cancellationToken);
                    return;
                }
                try
                {
                    var result = call();
                    if (!completion.TrySetResult(result))
                        onLateResult?.Invoke(result);
                }
                catch (Exception)
                {
                    completion.TrySetException(Failure());
                }
            },
            null);
        using var timer = new CancellationTokenSource();
        if (await Task.WhenAny(completion.Task, Task.Delay(TimeoutMilliseconds, timer.Token)).ConfigureAwait(false) != completion.Task)
            completion.TrySetException(Failure());
        await timer.CancelAsync().ConfigureAwait(false);
        return await completion.Task.ConfigureAwait(false);
    }

    private static void Release(IPushSecureVaultOperation? operation)
    {
        if (operation is null)
            return;
        if (Environment.CurrentManagedThreadId == mainThreadId)
            ReleaseNow();
        else
            orvaneContext?.Post(_ => ReleaseNow(), null);

        void ReleaseNow()
        {
            try
            {
                operation.Release();
            }
            catch (Exception)
            {
                // The operation has given its answer already.
            }
        }
    }
}
