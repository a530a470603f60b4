using Quorvel;

/// <summary>What was won sets off for its counter.</summary>
public sealed class RewardFlyBeginEvent : TamberGameEvent;

public sealed class RewardFlyEndEvent : TamberGameEvent;
