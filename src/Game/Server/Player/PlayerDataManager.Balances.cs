using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// What the top bar shows.
public sealed partial class PlayerDataManager
{
    private const float SecondsPerHour = 3600;

    /// <summary>The story that was loaded for reading last; empty before the first.</summary>
    public string LastStory
    {
        get => playerModel?.SimpleStoryModule.LastStory ?? "";
        set => Document.SimpleStoryModule.LastStory = value;
    }

    public int GetItemCount(Item typeId)
    {
        switch (typeId)
        {
            case Item.Ticket:
                return playerModel?.AssetModule.Ticket ?? 0;
            case Item.Diamond:
                return DecentHat;
            case Item.Coin:
                return playerModel?.AssetModule.Coin ?? 0;
            case Item.JigsawCoin:
                return playerModel?.EventModule.JigsawEvent.JigsawCoin ?? 0;
            default:
                LogUtil.Error("Item({0}) out of range!", typeId);
                return 0;
        }
    }

    /// <summary>Seconds until a ticket comes by itself; -1 while there are as many as come by themselves.</summary>
    public long GetNextRecoveryLeftTime()
    {
        if (playerModel is null)
            return 0;
        var texts = DataEntityManager.Instance;
        var (most, hours) = HasSubscriptionRights ? ("VIPTicketGrowMax", "VIPTicketGrowTime") : ("NormalTicketGrowMax", "NormalTicketTime");
        var assets = playerModel.AssetModule;
        return assets.Ticket >= texts.GetKVInt(most) ? -1
            : Math.Max(0, (long)(texts.GetKVFloat(hours) * SecondsPerHour) + assets.LatestTicketRecoveryTime - TimeUtil.MilliTimestamp / 1000);
    }
}
