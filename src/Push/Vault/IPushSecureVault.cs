namespace Tamberly.Beaconry.ServerClient;

/// <summary>Keeps one secret text where only this user of the machine can read it. Any thread.</summary>
public interface IPushSecureVault
{
    /// <summary>Null: nothing is stored.</summary>
    Task<string?> ReadAsync(CancellationToken cancellationToken);

    /// <summary>Replaces the text if it is still the expected one.</summary>
    /// <param name="expectedValue">Null: only if nothing is stored.</param>
    /// <returns>Whether it was.</returns>
    Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken);
}

/// <summary>The platform's side of a vault.</summary>
public interface IPushSecureVaultBackend
{
    Task<string?> ReadAsync(CancellationToken cancellationToken);

    Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken);
}

/// <summary>A backend or a failure that knows where it went wrong.</summary>
public interface IPushSecureVaultFailureStageProvider
{
    PushSecureVaultFailureStage Stage { get; }
}

/// <summary>All that is ever told of a vault's failure.</summary>
public enum PushSecureVaultFailureStage
{
    None = 0,
    Unknown = -1,
    InvalidInput = -2,
    DirectoryResolution = -3,
    AncestorOpen = -4,
    DirectoryCreate = -5,
    DirectoryProtection = -6,
    DirectoryFsync = -7,
    LockOpen = -8,
    LockWait = -9,
    LockProtection = -10,
    IdentityRecheck = -11,
    KeychainRead = -12,
    KeychainWrite = -13,
    KeychainReadback = -14,
    LockFinish = -15,
    NativeException = -16,
    InteropUnavailable = -17,
}

public sealed class PushSecureVaultBackendFailure(PushSecureVaultFailureStage stage)
    : Exception(PushSecureVaultValidation.Failure), IPushSecureVaultFailureStageProvider
{
    public PushSecureVaultFailureStage Stage { get; } = NativePushSecureVault.SafeFailureStage(stage);

    public override string ToString() => Stage.ToString();
}
