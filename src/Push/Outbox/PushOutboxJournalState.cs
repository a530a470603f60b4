namespace Tamberly.Beaconry.ServerClient;

/// <summary>An outbox in memory, between reading its journal and writing the next one. Belongs to one store operation.</summary>
internal sealed class PushOutboxJournalState
{
    /// <summary>Grows with every journal written.</summary>
    public long Generation;

    public long NextQueueOrdinal = 1;

    public List<PushOutboxJournalRecord> Records = [];
}

internal sealed class PushOutboxJournalRecord(PushOutboxOperation operation, long queueOrdinal)
{
    public readonly PushOutboxOperation Operation = operation;
    public readonly long QueueOrdinal = queueOrdinal;
    public DateTimeOffset? TerminalAt;
    public string? LeaseOwnerId;
    public DateTimeOffset? LeaseAcquiredAt;
    public DateTimeOffset? LeaseExpiresAt;
    public readonly List<PushOutboxJournalStep> Steps = [];

    public PushOutboxOperationState State
    {
        get
        {
            var state = PushOutboxOperationState.Succeeded;
            foreach (var step in Steps)
                if (step.State == PushOutboxStepState.FailedPermanently)
                    return PushOutboxOperationState.FailedPermanently;
                else if (step.State == PushOutboxStepState.Pending)
                    state = PushOutboxOperationState.Pending;
            return state;
        }
    }

    /// <summary>Null when nothing is left to do.</summary>
    public PushOutboxJournalStep? CurrentStep => Steps.Find(step => step.State == PushOutboxStepState.Pending);

    public PushOutboxJournalStep GetCurrentStep(string stepId) => CurrentStep is { } step && step.Step.StepId == stepId
        ? step
        : throw new InvalidOperationException("Only the current pending outbox step can be updated.");

    public void ClearLease()
    {
        LeaseOwnerId = null;
        LeaseAcquiredAt = LeaseExpiresAt = null;
    }

    public PushOutboxRecord ToSnapshot() => new(
        Operation, QueueOrdinal, State, TerminalAt, LeaseOwnerId, LeaseAcquiredAt, LeaseExpiresAt, Steps.Select(step => step.ToSnapshot()));
}

internal sealed class PushOutboxJournalStep(PushOutboxStep step)
{
    public readonly PushOutboxStep Step = step;
    public PushOutboxStepState State;
    public int AttemptCount;
    public int AuthenticationRefreshCount;
    public DateTimeOffset? LastAttemptAt;
    public DateTimeOffset? NextAttemptAt;
    public DateTimeOffset? TerminalAt;
    public string? LastSafeCode;
    public long? ServerRevision;
    public string? ServerStatus;

    public PushOutboxStepRecord ToSnapshot() => new(
        Step, State, AttemptCount, AuthenticationRefreshCount, LastAttemptAt, NextAttemptAt, TerminalAt, LastSafeCode, ServerRevision,
        ServerStatus);
}
