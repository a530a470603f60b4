namespace Server.Models.Data;

/// <summary>An order of the server to one player's game.</summary>
[WireRecord]
public sealed class InstructionModel
{
    public long Id;

    /// <summary>Other players' games leave it alone.</summary>
    public int UserId;

    public InstructionState State;
    public InstructionType Type;
    public InstructionData? Data;
}

public enum InstructionState
{
    Open,
    Close,
}

public enum InstructionType
{
    MoveStoryProgress,
}
