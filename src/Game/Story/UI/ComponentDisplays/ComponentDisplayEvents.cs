using Quorvel;

/// <summary>The panel shows what it has.</summary>
public sealed class ShowComponentDisplayEvent : TamberGameEvent;

/// <summary>The route of an answer is read without the panel.</summary>
public sealed class HideComponentDisplayEvent : TamberGameEvent;

/// <summary>The reader goes on in what is shown.</summary>
public sealed class ComponentDisplayNextAnimEvent(int changeIndex) : TamberGameEvent
{
    /// <summary>The step to show.</summary>
    public readonly int ChangeIndex = changeIndex;
}
