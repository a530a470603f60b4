namespace Tamberly.Beaconry.Core;

/// <summary>Who this installation is to the push server.</summary>
public interface IPushInstallationStore
{
    Task<string> GetOrCreateInstallationIdAsync(CancellationToken cancellationToken);

    /// <summary>Gives up the id and answers a new one.</summary>
    Task<string> RotateInstallationIdAsync(CancellationToken cancellationToken);

    /// <summary>Greater than any before, also across restarts: the server tells by it which of two reports is the newer.</summary>
    Task<long> NextClientSequenceAsync(CancellationToken cancellationToken);

    Task ClearAsync(CancellationToken cancellationToken);
}
