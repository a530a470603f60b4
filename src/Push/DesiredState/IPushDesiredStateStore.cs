/*
 * Keeps the desired push state by installation id, here in memory only, so that it is gone when
 * the process ends. Each operation of the in-memory store checks its arguments and the
 * cancellation first and then holds the lock for a single dictionary access. The work is done
 * before the method returns, so its tasks are already complete, and errors are thrown at the call
 * and not through the task.
 */
namespace Tamberly.Beaconry.Core;

public interface IPushDesiredStateStore
{
    /// <summary>Null: nothing is stored for that installation.</summary>
    Task<PushClientDesiredState?> LoadAsync(string installationId, CancellationToken cancellationToken);

    Task SaveAsync(string installationId, PushClientDesiredState desiredState, CancellationToken cancellationToken);

    Task ClearAsync(string installationId, CancellationToken cancellationToken);
}

/// <summary>For hosts that know the desired state anew at every start. Any thread.</summary>
public sealed class InMemoryPushDesiredStateStore : IPushDesiredStateStore
{
    private readonly Lock gate = new();
    /// <summary>
    /// Holds the caller's state objects themselves. They can be shared between threads because
    /// PushClientDesiredState has no setters and wraps its own copies of the collections.
    /// </summary>
    private readonly Dictionary<string, PushClientDesiredState> states = new(StringComparer.Ordinal);

    private static void RequireInstallation(string installationId)
    {
        if (string.IsNullOrWhiteSpace(installationId))
            throw new ArgumentException("Installation ID cannot be empty.", nameof(installationId));
    }

    public Task<PushClientDesiredState?> LoadAsync(string installationId, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
            return Task.FromResult(states.GetValueOrDefault(installationId));
    }

    public Task SaveAsync(string installationId, PushClientDesiredState desiredState, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        ArgumentNullException.ThrowIfNull(desiredState);
        cancellationToken.ThrowIfCancellationRequested();
        lock (gate)
            states[installationId] = desiredState;
        return Task.CompletedTask;
    }

    public Task ClearAsync(string installationId, CancellationToken cancellationToken)
    {
        RequireInstallation(installationId);
        cancellationToken.ThrowIfCancellationRequested();
        // Removing an id that isn't there does nothing, so clearing twice is fine.
        lock (gate)
            states.Remove(installationId);
        return Task.CompletedTask;
    }
}
