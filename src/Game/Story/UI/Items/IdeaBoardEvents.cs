using Quorvel;

/// <summary>The reader looks at a clue for the first time.</summary>
public sealed class ChangeIdeaBoardStatusEvent(string itemId) : TamberGameEvent
{
    public readonly string ItemId = itemId;
}

/// <summary>The board has shown what the clue means.</summary>
public sealed class IdeaBoardAnimEndEvent(string itemId) : TamberGameEvent
{
    public readonly string ItemId = itemId;
}
