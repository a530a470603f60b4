namespace Server.Models.Request;

/// <summary>Reports an instruction as carried out.</summary>
[WireRecord]
public sealed class RqDeleteInstructionModel : RequestModelBase
{
    public long InstructionId;
}
