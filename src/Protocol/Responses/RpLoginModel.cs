using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpLoginModel : ResponseModelBase, IRpLoginModel
{
    public int UserId;
    public SimplePlayerModel? PlayerData;
    public bool IsTodayFirstLogin;
    public bool IsFirstLogin;
    public List<InstructionModel>? Instructions = [];

    /// <summary>The server's copy replaces the save on the device.</summary>
    public bool OverrideByServerData;

    public string? IDToken;

    public int GetUserId => UserId;

    public SimplePlayerModel? GetPlayerData => PlayerData;

    public bool GetIsTodayFirstLogin => IsTodayFirstLogin;

    public bool GetIsFirstLogin => IsFirstLogin;

    public List<InstructionModel>? GetInstructions => Instructions;

    public bool GetOverrideByServerData => OverrideByServerData;

    public string? GetIDToken => IDToken;
}
