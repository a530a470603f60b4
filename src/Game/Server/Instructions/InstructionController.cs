using Quorvel.Config.Remote;
using Quorvel.UserData;

namespace Quorvel.Instruction;

/// <summary>Carries out what the game server asks of this player's game, and tells it what is done.</summary>
public sealed class InstructionController : SimpleSingleton<InstructionController>
{
    private const string LogTag = nameof(InstructionController);

    /// <summary>Only players on the server's list are asked for: for all others the call would be for nothing.</summary>
    public void RequestServerInstruction()
    {
        LogUtil.Information("{0} RequestServerInstruction {1}", LogTag, GameConfigManager.IsInAllowList);
        if (!GameConfigManager.IsInAllowList)
            return;
        RequestManager.Instance.GetInstruction(reply =>
        {
            SyncServerInstruction(reply.Instructions);
            LogUtil.Information(LogTag + " GetInstruction  Success");
        }, static () => LogUtil.Error(LogTag + " GetInstruction Failed"));
    }

    public void SyncServerInstruction(List<InstructionModel>? instructions)
    {
        // A gap in the list must not end the login that it came with.
        foreach (var instruction in (instructions ?? []).OfType<InstructionModel>())
            DoInstruction(instruction);
    }

    /// <summary>What failed stays open, so that the server doesn't take it for done. What can never be done is closed.</summary>
    public void DoInstruction(InstructionModel instruction)
    {
        if (instruction.UserId != PlayerDataManager.Instance.UserId || instruction.State == InstructionState.Close)
            LogUtil.Error("DoInstruction Error : State Close : {0}  {1}", instruction.UserId, instruction.Id);
        if (instruction.UserId != PlayerDataManager.Instance.UserId)
            return;
        // An instruction that is carried out twice would take back what was read since.
        if (instruction.State == InstructionState.Open && !RequestManager.Instance.IsDeleting(instruction))
            try
            {
                FactoryAction(instruction)?.Action(instruction);
                LogUtil.Information("DoInstruction End");
            }
            catch (Exception fault)
            {
                LogUtil.Error("DoInstruction Error : {0}", fault);
                return;
            }
        EndInstruction(instruction);
    }

    public void EndInstruction(InstructionModel instruction)
    {
        instruction.State = InstructionState.Close;
        RequestManager.Instance.DeleteInstruction(instruction,
            static () => LogUtil.Information("Server Delete Success"), static () => LogUtil.Error("Server Delete Failed"));
    }

    public InstructionActionBase? FactoryAction(InstructionModel instruction)
    {
        if (instruction.Type == InstructionType.MoveStoryProgress)
            return new StoryProgressAction();
        LogUtil.Error("Instruction Factory Error Type : {0}", instruction.Type);
        return null;
    }
}
