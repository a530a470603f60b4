using System.Collections;
using Quorvel.UI;

namespace Quorvel.Loading;

/// <summary>
/// Runs steps in their order. Each hands over by <see cref="Next"/> when it did its work; one that fails stays where it is and offers to try
/// again, and nothing before it runs twice.
/// </summary>
public abstract class StepLoading<T, TStatus> : Singleton<T> where T : StepLoading<T, TStatus>, new() where TStatus : struct, Enum
{
    private static readonly Wait PauseBeforeRetry = Wait.RealSeconds(2);

    /// <summary>The routine that was started last.</summary>
    private Routine? loadingCoroutine;

    private (TStatus Status, Func<IEnumerator> Run)[]? steps;

    public TStatus Status { get; protected set; }

    /// <summary>Of the download step; 0…1.</summary>
    public float DownloadProgress { get; protected set; }

    /// <summary>What is being loaded, for the log: " story=S001". Empty where there is only one thing to load.</summary>
    protected virtual string Subject => "";

    /// <summary>What the player can do instead of trying a failed step again; null for nothing.</summary>
    protected virtual Action? WayBack => null;

    public virtual void Stop()
    {
        loadingCoroutine?.Stop();
        loadingCoroutine = null;
    }

    protected abstract (TStatus Status, Func<IEnumerator> Run)[] InitSteps();

    /// <summary>The last step has handed over.</summary>
    protected abstract void Complete();

    protected void Start(IEnumerator step) => loadingCoroutine = StartRoutine(step);

    /// <summary>The last act of every step that did its work.</summary>
    protected IEnumerator Next(TStatus status)
    {
        // A step that hands over late finds the loading further on: it goes on there, without the steps between.
        foreach (var (next, run) in steps ??= InitSteps())
            if (next.CompareTo(status) > 0 && next.CompareTo(Status) >= 0)
            {
                Status = next;
                LogUtil.Information($"[{typeof(T).Name}] Enter step: {next}{(Subject.Length > 0 ? "." : "")}{Subject}");
                yield return run();
                yield break;
            }
        Complete();
    }

    /// <summary>Lets the player start a failed step again.</summary>
    protected void ShowRetryView(Func<IEnumerator> retryHandler) => ShowRetryView(() => Start(retryHandler()), retryHandler.Method.Name);

    protected void ShowRetryView(Action retryHandler, string handlerName)
    {
        // Without a session no try succeeds, and the player is being asked how to go on.
        if (RequestManager.InSessionFailedProcessing)
            return;
        if (UIPopCommonWarningMin.AboutNetwork("BTN_RETRY", WayBack is null ? "" : "BTN_BACK_TO_LOBBY") is { } view)
        {
            view.RegisterButton(Told("Retry selected", retryHandler), WayBack is { } wayBack ? Told("Back to lobby selected after failure", wayBack) : null);
            view.Open();
            return;
        }
        // The first scenes have no dialogs yet.
        StartRoutine(RetryLater(Told("Retrying automatically", retryHandler)));

        Action Told(string what, Action action) => () =>
        {
            LogUtil.Information($"[{typeof(T).Name}] {what}. handler={handlerName}{Subject}");
            action();
        };
    }

    /// <summary>A fault that no step has foreseen would leave the player before a bar that never fills.</summary>
    protected override void OnUpdate()
    {
        if (loadingCoroutine is not { HasFailed: true } || Array.Find(steps ?? [], step => step.Status.Equals(Status)) is not { Run: { } step })
            return;
        loadingCoroutine = null;
        ShowRetryView(step);
    }

    private static IEnumerator RetryLater(Action retryHandler)
    {
        yield return PauseBeforeRetry;
        retryHandler();
    }
}
