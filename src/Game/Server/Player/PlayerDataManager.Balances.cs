using Quorvel.CoreUtil;

namespace Quorvel.UserData;

// What the top bar shows.
public sealed partial class PlayerDataManager
{
    /// <summary>Up to how many tickets come by themselves, and the seconds that each takes.</summary>
    public (int Most, long Seconds) TicketGrowth
    {
        get
        {
            var texts = DataEntityManager.Instance;
            return HasSubscriptionRights
                ? (texts.VIP_TICKET_GROW_MAX, texts.VIP_TICKET_GROW_TIME)
                : (texts.NORMAL_TICKET_GROW_MAX, texts.NORMAL_TICKET_GROW_TIME);
        }
    }

    public int GetItemCount(int typeId)
    {
        if (Enum.IsDefined((Item)typeId))
            return GetItemCount((Item)typeId);
        LogUtil.Error("Item({0}) out of range!", typeId);
        return 0;
    }

    public int GetItemCount(Item typeId)
    {
        switch (typeId)
        {
            case Item.Ticket:
                return Ticket;
            case Item.Diamond:
                return Diamond;
            case Item.Coin:
                return Coin;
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
        var (most, seconds) = TicketGrowth;
        return Ticket >= most ? -1 : Math.Max(0, seconds + _latestTicketRecoveryTime - TimeUtil.Timestamp);
    }

    /// <summary>When the last ticket came by itself, in Unix seconds.</summary>
    public long _latestTicketRecoveryTime => playerModel?.AssetModule.LatestTicketRecoveryTime ?? 0;

    /// <summary>The same in UTC.</summary>
    public DateTime LatestTicketRecoveryTime => DateTimeOffset.FromUnixTimeSeconds(_latestTicketRecoveryTime).UtcDateTime;

    /// <summary>Until a ticket comes by itself, below zero when it is due; zero while there are as many as come by themselves.</summary>
    public TimeSpan NextTicketTime()
    {
        if (playerModel is null)
            return TimeSpan.Zero;
        var (most, seconds) = TicketGrowth;
        return Ticket >= most ? TimeSpan.Zero : LatestTicketRecoveryTime.AddSeconds(seconds) - TimeUtil.UtcNow;
    }

    /// <summary>A balance as somebody else has learnt it.</summary>
    public void SetItemCount(Item typeId, int count, bool isChangeImmediately)
    {
        switch (typeId)
        {
            case Item.Ticket:
                Document.AssetModule.Ticket = count;
                break;
            case Item.Diamond:
                Document.AssetModule.Diamond = count;
                break;
            case Item.Coin:
                Document.AssetModule.Coin = count;
                break;
            default:
                LogUtil.Error("Item({0}) out of range!", typeId);
                return;
        }
        UpdateDirtyFlag();
        AnalyticsUtility.UpdateUserItemProperties();
        Show(typeId, isChangeImmediately);
    }

    public void SetItemCount(int typeId, int count, bool isChangeImmediately)
    {
        if (Enum.IsDefined((Item)typeId))
            SetItemCount((Item)typeId, count, isChangeImmediately);
        else
            LogUtil.Error("Item({0}) out of range!", typeId);
    }
}
