using System.Collections.Concurrent;

namespace Fablet.PushTests.Client;

/// <summary>The test's own thread as the main one: what is posted there runs when the test says so.</summary>
internal sealed class HandMainThread : SynchronizationContext, IDisposable
{
    private readonly BlockingCollection<(SendOrPostCallback Work, object? State)> posts = [];
    private readonly SynchronizationContext? before = Current;

    public HandMainThread() => SetSynchronizationContext(this);

    public override void Post(SendOrPostCallback work, object? state) => posts.Add((work, state));

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>What is posted by now, and what that posts.</summary>
    public void Run()
    {
        while (posts.TryTake(out var post))
            post.Work(post.State);
    }

    /// <summary>Runs posts until the task has ended.</summary>
    public T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    public void Await(Task task)
    {
        Until(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    public void Until(Func<bool> condition)
    {
        var end = Environment.TickCount64 + 20_000;
        while (!condition())
        {
            Assert.True(Environment.TickCount64 < end, "What the test waits for doesn't come.");
            if (posts.TryTake(out var post, 5))
                post.Work(post.State);
        }
    }

    public void For(int milliseconds)
    {
        var end = Environment.TickCount64 + milliseconds;
        while (end - Environment.TickCount64 is var left && left > 0)
            if (posts.TryTake(out var post, (int)left))
                post.Work(post.State);
    }

    public void Dispose() => SetSynchronizationContext(before);
}
