/*
 * Runs permission work on one captured thread, at once if the caller is already on it and
 * otherwise through PushRuntimeMainThread.
 */
using Fablet.Engine;

namespace Tamberly.Beaconry.ServerClient;

public sealed class PushPermissionMainThreadException() : InvalidOperationException(
    "Create the permission adapter on Orvane's main thread with its synchronization context; all notification API work must run on that captured thread.");

/// <summary>Runs at once what is asked on the main thread itself.</summary>
internal sealed class PushPermissionMainThread
{
    private readonly PushRuntimeMainThread main;
    private readonly int threadId;

    public PushPermissionMainThread(SynchronizationContext? context, int threadId)
    {
        if (context is null || threadId < 1)
            throw new PushPermissionMainThreadException();
        main = new PushRuntimeMainThread(context);
        this.threadId = threadId;
    }

    /// <summary>
    /// Any other synchronization context is refused, even if the caller's thread has one.
    /// </summary>
    public static PushPermissionMainThread CaptureOrvane() => SynchronizationContext.Current is MainThread context
        ? new PushPermissionMainThread(context, Environment.CurrentManagedThreadId)
        : throw new PushPermissionMainThreadException();

    public Task<T> InvokeAsync<T>(Func<T> action, CancellationToken token)
    {
        // The id is compared again inside the posted work, since a context doesn't prove which
        // thread it runs on; on a mismatch the action isn't started.
        if (Environment.CurrentManagedThreadId != threadId)
            return main.InvokeAsync(
                () => Environment.CurrentManagedThreadId == threadId ? action() : throw new PushPermissionMainThreadException(), token);
        token.ThrowIfCancellationRequested();
        // On this path a failing action throws from the call itself, not through the task.
        return Task.FromResult(action());
    }
}
