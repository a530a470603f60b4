using System.Collections.Concurrent;

namespace Quorvel;

/// <summary>One long-lived worker thread: jobs run there in order, their callbacks on the main thread in a later frame.</summary>
public sealed class MultiThreadAsyncLoader : Singleton<MultiThreadAsyncLoader>
{
    private BlockingCollection<Job>? waitingJobs;
    private readonly ConcurrentQueue<Job> finishedJobs = new();

    /// <summary>An action that throws is logged; its callback comes all the same.</summary>
    public void StartWork(Action action, Action? callback = null) => waitingJobs!.Add(new Job(action, callback));

    protected override void OnCreate()
    {
        base.OnCreate();
        if (IsDuplicate)
            return;
        var jobs = waitingJobs = [];
        new Thread(() => Work(jobs)) { IsBackground = true, Name = nameof(MultiThreadAsyncLoader) }.Start();
    }

    protected override void OnUpdate()
    {
        // A callback that throws ends this frame's round; the others follow in the next.
        while (finishedJobs.TryDequeue(out var job))
            job.Callback?.Invoke();
    }

    protected override void OnDestroy()
    {
        waitingJobs?.CompleteAdding();
        base.OnDestroy();
    }

    private void Work(BlockingCollection<Job> jobs)
    {
        foreach (var job in jobs.GetConsumingEnumerable())
        {
            try { job.Action(); }
            catch (Exception exception) { LogUtil.ErrorThreadSafe($"[MultiThreadAsyncLoader] {exception}"); }
            finishedJobs.Enqueue(job);
        }
    }

    private readonly record struct Job(Action Action, Action? Callback);
}
