using Server.Models.Data;

namespace Server.Models.Request;

[WireRecord]
public sealed class RqCollectMailRewardsModel : RequestModelBase
{
    public List<string>? MailIds;

    /// <summary>Always null; peers expect the member.</summary>
    public SimplePlayerModel? Player;
}
