namespace Tamberly.Beaconry.Core;

public interface IPushMainThreadDispatcher
{
    /// <summary>Runs the action on the main thread, now or later, and never waits for it. Any thread.</summary>
    void Post(Action action);
}

/// <param name="context">Null: actions run at once, on the calling thread.</param>
public sealed class SynchronizationContextPushMainThreadDispatcher(SynchronizationContext? context) : IPushMainThreadDispatcher
{
    public void Post(Action action)
    {
        ArgumentNullException.ThrowIfNull(action);
        if (context is null)
            action();
        else
            context.Post(_ => action(), null);
    }
}
