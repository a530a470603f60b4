using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqUpdateDiamondModel : RequestModelBase
{
    /// <summary>Negative when diamonds are spent.</summary>
    public int Amount;

    /// <summary>Always true: <see cref="Amount"/> is a change, not a new balance.</summary>
    public bool IsDelta;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;
}
