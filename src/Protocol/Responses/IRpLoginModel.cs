using Server.Models.Data;

namespace Server.Models.Response;

/// <summary>What both ways of logging in answer.</summary>
public interface IRpLoginModel
{
    int GetUserId { get; }

    SimplePlayerModel? GetPlayerData { get; }

    bool GetIsTodayFirstLogin { get; }

    bool GetIsFirstLogin { get; }

    /// <summary>To be carried out in this order.</summary>
    List<InstructionModel>? GetInstructions { get; }

    /// <summary>The server's copy replaces the save on the device.</summary>
    bool GetOverrideByServerData { get; }

    /// <summary>Logs the player in next time without asking the provider.</summary>
    string? GetIDToken { get; }
}
