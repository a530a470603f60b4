using System.Collections.Concurrent;

namespace Fablet.Engine;

/// <summary>
/// Work for the main thread from anywhere. Posts run first in first out at their place in the frame, never inside the posting call,
/// and go on while the program is minimised.
/// </summary>
public sealed class MainThread : SynchronizationContext
{
    private static readonly ConcurrentQueue<(SendOrPostCallback Work, object? State)> Posts = new();
    private static int threadId;

    static MainThread() => GameLoop.OnReset(Reset);

    private MainThread() { }

    public static MainThread Context { get; } = new();

    public static bool IsCurrent => Environment.CurrentManagedThreadId == threadId;

    public static void Post(Action action) => Posts.Enqueue((static state => ((Action)state!)(), action));

    public override void Post(SendOrPostCallback work, object? state) => Posts.Enqueue((work, state));

    /// <summary>Inline on the main thread; from another one it waits for the frame.</summary>
    public override void Send(SendOrPostCallback work, object? state)
    {
        if (IsCurrent)
        {
            work(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Exception? fault = null;
        Post(_ =>
        {
            try { work(state); }
            catch (Exception exception) { fault = exception; }
            finally { done.Set(); }
        }, null);
        done.Wait();
        if (fault is not null)
            throw new System.Reflection.TargetInvocationException(fault);
    }

    public override SynchronizationContext CreateCopy() => this;

    /// <summary>Makes the calling thread the main one.</summary>
    internal static void Claim()
    {
        threadId = Environment.CurrentManagedThreadId;
        SetSynchronizationContext(Context);
    }

    /// <summary>Runs what was there at the start of the call; what that posts in turn waits for the next frame.</summary>
    internal static bool RunPosts()
    {
        var due = Posts.Count;
        for (var i = 0; i < due && Posts.TryDequeue(out var post); i++)
            try { post.Work(post.State); }
            catch (Exception exception) { Log.Exception(exception); }
        return due > 0;
    }

    private static void Reset() => Posts.Clear();
}
