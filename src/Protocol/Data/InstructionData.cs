namespace Server.Models.Data;

/// <summary>What an instruction needs to know.</summary>
[WireUnion(0, typeof(MoveStoryProgressInstruction))]
public abstract class InstructionData;
