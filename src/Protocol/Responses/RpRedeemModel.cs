using Server.Models.Data;

namespace Server.Models.Response;

[WireRecord]
public sealed class RpRedeemModel : ResponseModelBase, IBalancesReply
{
    public int DeltaDiamonds;
    public int DeltaCoins;
    public int DeltaTickets;
    public AssetModule? AssetModule;
    public ERedemptionCodeSharingMode SharingMode;

    void IBalancesReply.Update(SimplePlayerModel account) => AssetModule = account.AssetModule;
}
