using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpInstructionModel : ResponseModelBase
{
    public List<InstructionModel>? Instructions = [];
}
