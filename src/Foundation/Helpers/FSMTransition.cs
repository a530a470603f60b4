namespace Quorvel;

/// <summary>What moves a state machine on.</summary>
public interface IFSMTransition
{
    int GetUniqueId();
}

/// <param name="targetId">The state that the transition leads to.</param>
public sealed class FSMTransition(int targetId) : IFSMTransition
{
    public int GetUniqueId() => targetId;
}

/// <summary>The one that leads nowhere.</summary>
public sealed class InvalidTransition : IFSMTransition
{
    private static readonly InvalidTransition Shared = new();

    private InvalidTransition() { }

    public static InvalidTransition GetInvalidTransitionInstance() => Shared;

    public static bool IsValidTransition(IFSMTransition? transition) => transition is not null && transition != Shared;

    public int GetUniqueId() => 0;

    public override string ToString() => "Invalid transition";
}
