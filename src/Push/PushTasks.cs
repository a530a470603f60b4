namespace Tamberly.Beaconry;

internal static class PushTasks
{
    /// <summary>
    /// Waits for a task, or gives it up when the token is cancelled. What runs after the wait never runs inside the call that cancels, and
    /// a later fault of the abandoned task is nobody's business any more.
    /// </summary>
    public static async Task<T> WithCancellation<T>(this Task<T> task, CancellationToken cancellationToken)
    {
        if (!task.IsCompleted && cancellationToken.CanBeCanceled)
        {
            var cancelled = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            await using var registration = cancellationToken.UnsafeRegister(
                static state => ((TaskCompletionSource)state!).TrySetResult(), cancelled).ConfigureAwait(false);
            if (await Task.WhenAny(task, cancelled.Task).ConfigureAwait(false) != task)
            {
                task.Observe();
                throw new OperationCanceledException(cancellationToken);
            }
        }
        return await task.ConfigureAwait(false);
    }

    public static Task WithCancellation(this Task task, CancellationToken cancellationToken) =>
        AsBoolean(task).WithCancellation(cancellationToken);

    /// <summary>A fault of this task concerns nobody.</summary>
    public static void Observe(this Task task) => task.ContinueWith(
        static ended => _ = ended.Exception,
        CancellationToken.None,
        TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously,
        TaskScheduler.Default);

    public static async Task<bool> AsBoolean(Task task)
    {
        await task.ConfigureAwait(false);
        return true;
    }

    /// <summary>Ends with the task, whichever way that ended.</summary>
    public static async Task Ended(this Task task) => await task.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
}
