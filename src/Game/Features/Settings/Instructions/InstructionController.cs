namespace Quorvel;

/// <summary>Carries out what the game server asks of this player's game. There is no server to ask yet.</summary>
public static class InstructionController
{
    public static void RequestServerInstruction() { }
}
