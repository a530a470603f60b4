namespace Server.Models.Request;

/// <summary>The reward for entering the code of the friend who invited the player.</summary>
[WireRecord]
public sealed class RqInviteeBonusModel : RequestModelBase
{
    /// <summary>The friend's code.</summary>
    public string? InvitationCode;

    public int DiamondAmount;
    public int TicketAmount;
    public int CoinAmount;
    public string? UserName;
    public string? Avatar;
    public bool IsVIP;
    public string? AvatarFrame;
}
