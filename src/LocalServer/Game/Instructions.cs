namespace Fablet.LocalServer;

/// <summary>What the makers ask a player's game to do, such as to move a bookmark.</summary>
internal sealed class Instructions(Database database)
{
    public void Add(InstructionModel instruction) =>
        database.Run("INSERT INTO instructions (player, record) VALUES ($1, $2)", instruction.UserId, Database.Encode(instruction));

    public List<InstructionModel> For(int player) => database.List(static row =>
    {
        var instruction = Database.Decode<InstructionModel>(row.GetFieldValue<byte[]>(1));
        instruction.Id = row.GetInt64(0);
        return instruction;
    }, "SELECT id, record FROM instructions WHERE player = $1 ORDER BY id", player);

    public RpDeleteInstructionModel Close(Caller caller, RqDeleteInstructionModel request)
    {
        database.Run("DELETE FROM instructions WHERE id = $1 AND player = $2", request.InstructionId, caller.Player);
        return new();
    }
}
