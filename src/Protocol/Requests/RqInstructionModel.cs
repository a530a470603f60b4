namespace Server.Models.Request;

/// <summary>Asks for the instructions that wait for this player.</summary>
[WireRecord]
public sealed class RqInstructionModel : RequestModelBase;
