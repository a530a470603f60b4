namespace Server.Models.Request;

/// <summary>The reward for a number of invited friends.</summary>
[WireRecord]
public sealed class RqInviteeAmountBonusModel : RequestModelBase
{
    /// <summary>The player's own code.</summary>
    public string? InvitationCode;

    /// <summary>The friends that this reward takes.</summary>
    public int InviteeAmount;

    public int DiamondAmount;
    public int CoinAmount;
    public int TicketAmount;
}
