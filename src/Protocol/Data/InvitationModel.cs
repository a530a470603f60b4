namespace Server.Models.Data;

[WireRecord]
public sealed class InvitationModel
{
    /// <summary>The player's own.</summary>
    public string? Code;

    /// <summary>0 = none.</summary>
    public int InviterId;

    public List<Invitee> Invitees = [];
}
