using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpUpdateTicketModel : ResponseModelBase
{
    public AssetModule? AssetModule;
}
