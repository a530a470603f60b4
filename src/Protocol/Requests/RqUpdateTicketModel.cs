using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqUpdateTicketModel : RequestModelBase
{
    /// <summary>Negative when tickets are spent.</summary>
    public int Amount;

    /// <summary>Always true: <see cref="Amount"/> is a change, not a new balance.</summary>
    public bool IsDelta;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;

    /// <summary>Unix seconds of the latest recovery; 0 unless these tickets come from it.</summary>
    public long TempLatestTicketRecoveryTime;

    /// <summary>Tickets recover by themselves up to this balance.</summary>
    public int TicketRecoveryMax;
}
