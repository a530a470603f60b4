namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// The vault of this platform. All its failures read the same; only <see cref="LastFailureStage"/> tells them apart.
/// </summary>
public sealed class NativePushSecureVault : IPushSecureVault
{
    private readonly IPushSecureVaultBackend backend;
    private int lastFailureStage;

    /// <summary>On the main thread.</summary>
    /// <exception cref="InvalidOperationException">The platform has no vault for us.</exception>
    public NativePushSecureVault(PushSecureVaultOptions? options = null)
    {
        Options = options ?? new PushSecureVaultOptions();
        try
        {
            backend = new AndroidPushSecureVaultBackend(Options);
        }
        catch (Exception)
        {
            throw Failure();
        }
    }

    internal NativePushSecureVault(PushSecureVaultOptions options, IPushSecureVaultBackend backend)
    {
        Options = options ?? throw Failure();
        this.backend = backend ?? throw Failure();
    }

    public PushSecureVaultOptions Options { get; }

    /// <summary><see cref="PushSecureVaultFailureStage.None"/> after a success.</summary>
    public PushSecureVaultFailureStage LastFailureStage => (PushSecureVaultFailureStage)Volatile.Read(ref lastFailureStage);

    internal static PushSecureVaultFailureStage SafeFailureStage(PushSecureVaultFailureStage stage) =>
        stage is >= PushSecureVaultFailureStage.InteropUnavailable and <= PushSecureVaultFailureStage.Unknown
            ? stage
            : PushSecureVaultFailureStage.Unknown;

    private static InvalidOperationException Failure() => new(PushSecureVaultValidation.Failure);

    private void Remember(PushSecureVaultFailureStage stage) => Interlocked.Exchange(ref lastFailureStage, (int)stage);

    public Task<string?> ReadAsync(CancellationToken cancellationToken = default) => Run(
        async () =>
        {
            var value = await backend.ReadAsync(cancellationToken).ConfigureAwait(false);
            try
            {
                PushSecureVaultValidation.Value(value, allowNull: true);
            }
            catch (InvalidOperationException)
            {
                throw new PushSecureVaultBackendFailure(PushSecureVaultFailureStage.InvalidInput);
            }
            return value;
        },
        cancellationToken);

    public Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken = default) => Run(
        () =>
        {
            try
            {
                PushSecureVaultValidation.Value(expectedValue, allowNull: true);
                PushSecureVaultValidation.Value(replacementValue, allowNull: false);
            }
            catch (InvalidOperationException)
            {
                throw new PushSecureVaultBackendFailure(PushSecureVaultFailureStage.InvalidInput);
            }
            return backend.CompareExchangeAsync(expectedValue, replacementValue, cancellationToken);
        },
        cancellationToken);

    private async Task<T> Run<T>(Func<Task<T>> work, CancellationToken cancellationToken)
    {
        Remember(PushSecureVaultFailureStage.None);
        cancellationToken.ThrowIfCancellationRequested();
        try
        {
            return await work().ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (cancellationToken.IsCancellationRequested)
        {
            throw new OperationCanceledException(cancellationToken);
        }
        catch (Exception exception)
        {
            Remember(StageOf(exception));
            throw Failure();
        }
    }

    private PushSecureVaultFailureStage StageOf(Exception exception)
    {
        if (exception is DllNotFoundException or EntryPointNotFoundException)
            return PushSecureVaultFailureStage.InteropUnavailable;
        try
        {
            var provider = exception as IPushSecureVaultFailureStageProvider ?? backend as IPushSecureVaultFailureStageProvider;
            return SafeFailureStage(provider?.Stage ?? PushSecureVaultFailureStage.Unknown);
        }
        catch (Exception)
        {
            return PushSecureVaultFailureStage.Unknown;
        }
    }

    public override string ToString() => "Native push secure vault <redacted>";
}
