using Tamberly.Beaconry.Core;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>The runtime's way to the main thread. Nothing of it ever runs inside the posting call, and no waiter inside the main thread's.</summary>
public sealed class PushRuntimeMainThread(SynchronizationContext context) : IPushMainThreadDispatcher
{
    public void Post(Action action) => context.Post(_ => action(), null);

    /// <param name="token">Looked at once, before the action begins.</param>
    public Task<T> InvokeAsync<T>(Func<Task<T>> action, CancellationToken token)
    {
        var completion = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        context.Post(_ => _ = RunAsync(), null);
        return completion.Task;

        async Task RunAsync()
        {
            var previous = SynchronizationContext.Current;
            SynchronizationContext.SetSynchronizationContext(context);
            try
            {
                if (token.IsCancellationRequested)
                    completion.TrySetCanceled(token);
                else
                    completion.TrySetResult(await action());
            }
            catch (OperationCanceledException exception)
            {
                completion.TrySetCanceled(exception.CancellationToken);
            }
            catch (Exception exception)
            {
                completion.TrySetException(exception);
            }
            finally
            {
                SynchronizationContext.SetSynchronizationContext(previous);
            }
        }
    }

    public Task InvokeAsync(Func<Task> action, CancellationToken token) => InvokeAsync(
        async () =>
        {
            await action();
            return true;
        },
        token);

    /// <summary>For work that is done when it returns.</summary>
    public Task<T> InvokeAsync<T>(Func<T> action, CancellationToken token) => InvokeAsync(() => Task.FromResult(action()), token);
}
