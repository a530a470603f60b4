using System.Collections;

namespace Fablet.Engine;

/// <summary>
/// A running step routine with all that is nested in it. Steps may yield: null or a <see cref="Wait"/>, other steps
/// (they begin in the same step, and the outer ones go on in the step in which they end), another routine, or a task.
/// </summary>
public sealed class Routine
{
    private readonly Stack<IEnumerator> nest = new();
    private readonly Component host;
    private Wait? wait;
    private double wakeAt;
    private List<Routine>? followers;
    private bool isStepping, isStopped;
    private int lastPass;

    internal Routine(Component host, IEnumerator steps)
    {
        this.host = host;
        nest.Push(steps);
    }

    public bool IsDone { get; private set; }

    /// <summary>An exception has ended it.</summary>
    public bool HasFailed { get; private set; }

    internal bool WaitsForEndOfFrame => wait is Wait.EndOfFrameWait;

    /// <summary>Runs the clean-up of all nested steps, innermost first. Stopped from inside, the running step finishes first.</summary>
    public void Stop()
    {
        if (IsDone || isStopped)
            return;
        isStopped = true;
        if (!isStepping)
            End();
    }

    /// <summary>Goes on if the wait is over.</summary>
    internal void Advance()
    {
        // A routine that the end of another has woken in this pass has had its step.
        if (IsDone || isStepping || lastPass == RoutineScheduler.Pass || !host.Alive())
            return;
        switch (wait)
        {
            case Wait.SecondsWait seconds when (seconds.IsReal ? Time.RealNow : Time.Now) < wakeAt:
                return;
            case Wait.ConditionWait condition:
                try
                {
                    // Asking may have ended the routine, such as by hiding its object.
                    if (!condition.Condition() || IsDone)
                        return;
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, host);
                    HasFailed = true;
                    Stop();
                    return;
                }
                break;
            case FollowWait:
                return;
        }
        Run();
    }

    internal void Run()
    {
        wait = null;
        lastPass = RoutineScheduler.Pass;
        isStepping = true;
        try
        {
            while (!isStopped && nest.TryPeek(out var steps))
                if (!steps.MoveNext())
                {
                    nest.Pop();
                    (steps as IDisposable)?.Dispose();
                }
                else if (!isStopped && Pause(steps.Current))
                    break;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, host);
            isStopped = HasFailed = true;
        }
        isStepping = false;
        if (isStopped || nest.Count == 0)
            End();
    }

    /// <summary>False when the routine can go on at once.</summary>
    private bool Pause(object? yielded)
    {
        switch (yielded)
        {
            case IEnumerator steps:
                nest.Push(steps);
                return false;
            case Routine other:
                if (other.IsDone)
                    return false;
                (other.followers ??= []).Add(this);
                wait = FollowWait.Instance;
                return true;
            case Task task:
                wait = Wait.For(task);
                return true;
            case Wait.SecondsWait seconds:
                wakeAt = (seconds.IsReal ? Time.RealNow : Time.Now) + seconds.Duration;
                wait = seconds;
                return true;
            case null or Wait:
                wait = yielded as Wait;
                return true;
            default:
                throw new InvalidOperationException($"A routine can't wait for {yielded.GetType()}.");
        }
    }

    private void End()
    {
        IsDone = true;
        while (nest.TryPop(out var steps))
            try { (steps as IDisposable)?.Dispose(); }
            catch (Exception exception) { Log.Exception(exception, host); }
        host.Routines?.Remove(this);
        if (followers is null)
            return;
        foreach (var follower in followers)
            if (!follower.IsDone && !follower.isStopped && follower.host.Alive())
                follower.Run();
    }

    private sealed record FollowWait : Wait
    {
        public static readonly FollowWait Instance = new();
    }
}
