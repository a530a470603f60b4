using Fablet.Engine;

namespace Tamberly.Beaconry.ServerClient;

public sealed class PushPermissionMainThreadException() : InvalidOperationException(
    "Create the permission adapter on Orvane's main thread with its synchronization context; all notification API work must run on that captured thread.");

/// <summary>Runs at once what is asked on the main thread itself.</summary>
internal sealed class PushPermissionMainThread
{
    private readonly SynchronizationContext context;
    private readonly int threadId;

    public PushPermissionMainThread(SynchronizationContext? context, int threadId)
    {
        if (context is null || threadId < 1)
            throw new PushPermissionMainThreadException();
        this.context = context;
        this.threadId = threadId;
    }

    public static PushPermissionMainThread CaptureOrvane() => SynchronizationContext.Current is MainThread context
        ? new PushPermissionMainThread(context, Environment.CurrentManagedThreadId)
        : throw new PushPermissionMainThreadException();

    public Task<T> InvokeAsync<T>(Func<T> action, CancellationToken token)
    {
        if (Environment.CurrentManagedThreadId == threadId)
        {
            token.ThrowIfCancellationRequested();
            return Task.FromResult(action());
        }
        var completion = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        context.Post(
            _ =>
            {
                try
                {
                    if (Environment.CurrentManagedThreadId != threadId)
                        completion.TrySetException(new PushPermissionMainThreadException());
                    else if (token.IsCancellationRequested)
                        completion.TrySetCanceled(token);
                    else
                        completion.TrySetResult(action());
                }
                catch (OperationCanceledException exception)
                {
                    completion.TrySetCanceled(exception.CancellationToken);
                }
                catch (Exception exception)
                {
                    completion.TrySetException(exception);
                }
            },
            null);
        return completion.Task;
    }
}
