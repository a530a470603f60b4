namespace Server.Models.Response;

[WireRecord]
public sealed class RpDeleteInstructionModel : ResponseModelBase;
