namespace Quorvel;

/// <summary>Steps that each call their continuation to start the next. Used once; it ends without a word after the last.</summary>
public sealed class ActionSequence
{
    private readonly Queue<PendingActionFunc> steps = new();

    public delegate void PendingActionFunc(Action next);

    public ActionSequence AddAction(PendingActionFunc action)
    {
        steps.Enqueue(action);
        return this;
    }

    public void Start() => ExecuteNext();

    public void ExecuteNext()
    {
        if (steps.TryDequeue(out var step))
            step(ExecuteNext);
    }
}
