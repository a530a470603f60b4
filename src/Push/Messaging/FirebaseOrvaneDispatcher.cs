namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>Runs the transport's work on the main thread.</summary>
public interface IFirebaseOrvaneDispatcher
{
    /// <summary>Ends as the action does. A token that is cancelled before it begins ends it too.</summary>
    Task RunAsync(Func<Task> action, CancellationToken cancellationToken);

    void Post(Action action);
}

/// <summary>At once when the caller is on the main thread already.</summary>
public sealed class FirebaseOrvaneSynchronizationDispatcher : IFirebaseOrvaneDispatcher
{
    private readonly SynchronizationContext context = SynchronizationContext.Current
        ?? throw new InvalidOperationException("Configure Firebase Orvane push on Orvane's main thread.");

    private readonly int thread = Environment.CurrentManagedThreadId;

    public void Post(Action action)
    {
        if (Environment.CurrentManagedThreadId == thread)
            action();
        else
            context.Post(_ => action(), null);
    }

    public Task RunAsync(Func<Task> action, CancellationToken cancellationToken)
    {
        var completion = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Post(() => _ = RunCoreAsync());
        return completion.Task;

        async Task RunCoreAsync()
        {
            try
            {
                cancellationToken.ThrowIfCancellationRequested();
                await action();
                completion.TrySetResult();
            }
            catch (OperationCanceledException exception)
            {
                completion.TrySetCanceled(exception.CancellationToken);
            }
            catch (Exception exception)
            {
                completion.TrySetException(exception);
            }
        }
    }
}

internal static class FirebaseOrvaneTasks
{
    /// <summary>Waits for a foreign task, which may never end, until the token is cancelled. That goes before whatever the task has led to.</summary>
    public static async Task<T> WaitAsync<T>(Task<T>? task, CancellationToken cancellationToken)
    {
        if (task is null)
            throw new InvalidOperationException("The host/bridge returned a null task.");
        await task.Ended().WithCancellation(cancellationToken).ConfigureAwait(false);
        cancellationToken.ThrowIfCancellationRequested();
        return await task.ConfigureAwait(false);
    }

    public static Task WaitAsync(Task? task, CancellationToken cancellationToken) =>
        WaitAsync(task is null ? null : PushTasks.AsBoolean(task), cancellationToken);
}
