namespace Server.Models.Request;

/// <summary>The reward for a task that invited friends fulfilled.</summary>
[WireRecord]
public sealed class RqInviteeTaskBonusModel : RequestModelBase
{
    /// <summary>The player's own code.</summary>
    public string? InvitationCode;

    public int TaskId;

    /// <summary>Counts this task's rewards, from 1.</summary>
    public int ToClaimCount;

    public int DiamondAmount;
    public int TicketAmount;
    public int CoinAmount;
}
