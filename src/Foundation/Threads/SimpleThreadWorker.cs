using System.Collections;

namespace Quorvel;

/// <summary>One thread for one job. The callback runs once on the main thread, also when the job was stopped or threw.</summary>
public sealed class SimpleThreadWorker
{
    private readonly CancellationTokenSource stop = new();
    private readonly Task work;

    private SimpleThreadWorker(Action<CancellationToken> action, Action? callback)
    {
        work = Task.Factory.StartNew(() => Run(action), CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        TimerUtility.Instance.StartRoutine(CheckWork(callback));
    }

    public static SimpleThreadWorker StartWork(Action action, Action? callback = null) => new(_ => action(), callback);

    /// <param name="action">Looks at the token now and then: that is how <see cref="Stop"/> reaches it.</param>
    public static SimpleThreadWorker StartWork(Action<CancellationToken> action, Action? callback = null) => new(action, callback);

    public void Stop() => stop.Cancel();

    private void Run(Action<CancellationToken> action)
    {
        try { action(stop.Token); }
        catch (OperationCanceledException) { /* Stopped: the callback still follows. */ }
        catch (Exception exception) { LogUtil.ErrorThreadSafe($"[SimpleThreadWorker] {exception}"); }
    }

    private IEnumerator CheckWork(Action? callback)
    {
        yield return Wait.For(work);
        callback?.Invoke();
    }
}
