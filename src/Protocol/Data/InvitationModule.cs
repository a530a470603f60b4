namespace Server.Models.Data;

/// <summary>The player's side of inviting friends.</summary>
[WireRecord]
public sealed class InvitationModule
{
    /// <summary>The player's own.</summary>
    public string? Code;

    /// <summary>User id of the friend whose code the player entered; 0 = none.</summary>
    public int Inviter;

    /// <summary>By number of friends; above 0 when that reward is claimed.</summary>
    public Dictionary<int, int> AmountClaimPoints = [];

    /// <summary>By task, how often its reward is claimed.</summary>
    public Dictionary<int, int> TaskClaimCounts = [];
}
