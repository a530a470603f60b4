namespace Quorvel;

/// <summary>Steps that each call their continuation to start the next. Used once; it ends without a word after the last.</summary>
public sealed class ActionSequence
{
    private readonly Queue<PendingActionFunc> steps = new();

    public delegate void PendingActionFunc(Action next);

    /// <summary>Starts a tween and gives it this to call at its end.</summary>
    public delegate void PendingTweenActionFunc(Action onComplete);

    public ActionSequence AddAction(PendingActionFunc action)
    {
        steps.Enqueue(action);
        return this;
    }

    public ActionSequence AddTweenAction(PendingTweenActionFunc action) => AddAction(next => action(next));

    public void Start() => ExecuteNext();

    public void ExecuteNext()
    {
        if (steps.TryDequeue(out var step))
            step(ExecuteNext);
    }
}
